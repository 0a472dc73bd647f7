/*
 * Sets up the engine with its view model and processor in PowerOn and passes requests on to them;
 * before that, requests to the engine are dropped. Options are changed through ChangeOptions.
 * Suspensions of the visual following are counted, so that nested ones act only at the outermost.
 * SetCuttingDisabled chooses between parts and stocks in the engine, while EnableCutting merely
 * switches the cutting of stocks that are there.
 */
#include <rovan/engine/vxDemsaPlugin.h>

#include <misc/core/Attempts.h>
#include <misc/core/ValueScope.h>

namespace rovan
{

// A copy of the present options is changed and handed back whole, so whatever the change doesn't
// touch keeps its value.
template <class Change>
void vxDemsaPlugin::ChangeOptions(const Change& change)
{
    demsa::vxSimulationOptions options = m_engine->GetSimulationOptions();
    change(options);
    m_engine->SetSimulationOptions(options);
}

void vxDemsaPlugin::PowerOn(bool withVisualization)
{
    if (IsPoweredOn())
        throw misc::vxException(0, u"rovan::vxDemsaPlugin::PowerOn: DemsaInstance was already powered on");
    // Cutting starts switched off, in line with isCuttingDisabled of the converter: as long as
    // that gives the engine parts, there is no stock to cut.
    m_engine = demsa::CreateEngine({.collisionTolerance = 0.01F,
                                    .isCollisionCheckingEnabled = true,
                                    .reflectionTextureMode = 1,
                                    .isCuttingEnabled = false});
    ChangeOptions(
        [](demsa::vxSimulationOptions& options)
        {
            options.SetMaxMoveAngle(100'000);
            options.SetMaxMoveLength(1'000'000);
        });
    m_viewModel = vxDemsaVisualization::CreateViewModel(m_engine);
    // The processor and its adapter keep plain references to the engine, which must therefore
    // outlive them.
    m_processor = misc::MakeAutoPointer<vxDemsaMachineKinematicsProcessor>(*m_engine, false);
    m_hasVisualization = withVisualization;
}

void vxDemsaPlugin::Synchronize() const
{
    if (IsPoweredOn())
        GetKinematicTreeAdapter().Synchronize();
}

vxDemsaPlugin::Node vxDemsaPlugin::GetNode(const mkdKinematicObject& object) const
{
    return IsPoweredOn() ? GetKinematicTreeAdapter().GetNode(object) : Node();
}

void vxDemsaPlugin::SuspendVisualAxisSync()
{
    // Two suspensions and two resumptions count 1, 2, 1, 0: the engine is told at the first 1 and
    // at the 0. Without power nothing is counted.
    if (IsPoweredOn() && ++m_suspensionCount == 1)
        ChangeOptions([](demsa::vxSimulationOptions& options) { options.SetSynchronizeVisualAxis(false); });
}

void vxDemsaPlugin::ResumeVisualAxisSync()
{
    // A resumption too many is ignored; the unsigned count would otherwise wrap round.
    if (!IsPoweredOn() || m_suspensionCount == 0 || --m_suspensionCount > 0)
        return;
    ChangeOptions([](demsa::vxSimulationOptions& options) { options.SetSynchronizeVisualAxis(true); });
    m_engine->RefreshVisualization();
}

void vxDemsaPlugin::WorkUnsuspended(const std::function<void()>& work)
{
    if (!IsVisualAxisSyncSuspended())
        return work();
    // With the count at 0, a suspension within the work switches the engine for real. Afterwards
    // the former count, say 2, is back.
    const misc::ValueScope<std::uint32_t> none(m_suspensionCount, 0);
    const auto follow = [this](bool isOn)
    { ChangeOptions([&](demsa::vxSimulationOptions& options) { options.SetSynchronizeVisualAxis(isOn); }); };
    follow(true);
    // An error of the work must wait until the following is off again, or the engine would go on
    // following while the count says suspended.
    misc::Attempts attempts;
    attempts.Try(work);
    follow(false);
    attempts.Finish();
}

void vxDemsaPlugin::SetCuttingDisabled(bool isDisabled)
{
    // A repeated call changes nothing, so cutting that EnableCutting has paused stays paused.
    if (!IsPoweredOn() || m_isCuttingDisabled == isDisabled)
        return;
    m_isCuttingDisabled = isDisabled;
    GetKinematicTreeAdapter().SetCuttingDisabled(isDisabled);
    ChangeOptions([&](demsa::vxSimulationOptions& options) { options.SetCuttingEnabled(!isDisabled); });
}

void vxDemsaPlugin::EnableCutting(bool isEnabled)
{
    // While cutting is disabled the request is dropped and not remembered.
    if (IsPoweredOn() && !m_isCuttingDisabled)
        ChangeOptions([&](demsa::vxSimulationOptions& options) { options.SetCuttingEnabled(isEnabled); });
}

void vxDemsaPlugin::ResetStockToInitial() const
{
    if (!IsPoweredOn())
        return;
    // Stocks that are dismounted just now aren't in the tree, so the visit below can't reach them.
    GetKinematicTreeAdapter().ForgetCuts();
    if (m_engine->GetRootNode().IsValidHandle())
        m_engine->GetRootNode().GetPImpl()->Visit(
            [](demsa::Node& node)
            {
                // The visit hands out a bare reference, but a handle needs a share in the node.
                if (node.type == demsa::NodeType::Stock)
                    demsa::vxStockNode(Node(node.shared_from_this())).ResetToInitialStock();
            });
}

void vxDemsaPlugin::SetToolComponentCollisionDetection(bool isOn) const
{
    if (IsPoweredOn())
        GetKinematicTreeAdapter().SetToolComponentCollisionDetection(isOn);
}

void vxDemsaPlugin::SetCollisionTolerance(double tolerance)
{
    if (IsPoweredOn())
        ChangeOptions([&](demsa::vxSimulationOptions& options) { options.SetCollisionTolerance(tolerance); });
}

void vxDemsaPlugin::AddCollisionPair(const misc::vxstring& first, const misc::vxstring& second) const
{
    if (!IsPoweredOn())
        return;
    const Node a = m_engine->FindNodeByName(first);
    const Node b = m_engine->FindNodeByName(second);
    // A name that the engine has no node for, such as that of a fixture, makes the pair void
    // without an error.
    if (a.IsValidHandle() && b.IsValidHandle())
        m_engine->AddCollisionPair(a.GetId(), b.GetId());
}

void vxDemsaPlugin::RemoveCollisionPairs() const
{
    if (IsPoweredOn())
        m_engine->RemoveCollisionPairs();
}

void vxDemsaPlugin::SetCollisionHandler(vxRovCollisionCheckerNotificationHandler* handler)
{
    if (!IsPoweredOn())
        return;
    m_processor->SetCollisionHandler(handler);
    // Without a handler the engine needn't check, as TellOfCollisions would drop the report
    // anyway.
    ChangeOptions([&](demsa::vxSimulationOptions& options)
                  { options.SetCollisionCheckingEnabled(handler != nullptr); });
}

void vxDemsaPlugin::CheckCollisions() const
{
    // Checks the engine as it stands, without a move or a Synchronize before it.
    if (IsPoweredOn())
        m_processor->TellOfCollisions(m_engine->CheckCollisions());
}

} // namespace rovan
