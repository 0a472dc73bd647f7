/*
 * Brings the machine into line with the current operation: UpdateMountings changes what is
 * mounted, ChangeTool the tools, and ApplyTransforms places the parts. Handlers are told along the
 * way and can move the simulation on, so the state is looked at again after the axes have been
 * reported. Transforms worked out at loading are kept beside the working ones, which Rewind sets
 * back to them. The spindle state last shown is kept too, so that tools are only redrawn when it
 * flips.
 */
#include <rovan/shell/material/Equipment.h>

#include <rovan/control/vxRovanAutomaticRenderingGuard.h>
#include <rovan/errors/vxRovanMachDefException.h>
#include <rovan/machine/model/mkdHeldTool.h>
#include <rovan/shell/material/takeovers.h>
#include <rovan/toolpath/ShownToolpaths.h>

#include <misc/core/Attempts.h>
#include <misc/core/numbertext.h>
#include <misc/messages/codes.h>

#include <cmath>

namespace shell
{
namespace
{

/// Two parts of a job with the same names can't be told apart otherwise.
template <class Action>
void NameOperation(const Core::Operation& operation, const Action& action)
{
    try
    {
        action();
    }
    catch (rovan::vxRovanMachDefException& error)
    {
        // Only this error gets the operation's number. All others of the type pass unchanged, and
        // the bare throw hands on the same object with its changed message.
        if (error.GetErrorCode() == codes::NameIsTaken)
            error.SetMessage(error.GetMessage() + u"( operation nr: " + misc::ToString(operation.number) + u" )");
        throw;
    }
}

} // namespace

void Equipment::UpdateMountings(const Operation& operation, const Operation* previous)
{
    const auto machine = m_core.machine.GetMachineDefinition();
    if (!machine || machine->GetObjectsToClear().empty())
        return;
    // With previous null this can't hold, so a first mounting goes all the way.
    if (previous == &operation && m_parts.Has(operation.mountings))
        return;
    misc::Attempts attempts; // the machine is another one also when a part can't be mounted
    {
        const vxRovanAutomaticRenderingGuard changesWait(m_core.simulation, true);
        attempts.Try(
            [&]
            {
                // Clearing and changing are one attempt: if clearing fails, nothing new is mounted
                // on top.
                if (previous == nullptr)
                    m_parts.Clear();
                NameOperation(operation, [&] { m_parts.Change(operation.mountings); });
            });
        m_motion.RefreshAxisTable();
        attempts.Try([&] { m_core.dispatcher.NotifyChangedMachineDefinitionAxes(); });
        // The axis handlers have just run, and the current operation may be another one by now.
        // Toolpaths and heads are then left alone.
        if (m_core.position.operation != &operation)
            return attempts.Finish();
        if (m_core.toolpaths != nullptr)
            attempts.Try([&] { m_core.toolpaths->OnPartsChanged(); });
    }
    attempts.Try([&] { m_core.dispatcher.NotifyChangedHeads(); });
    attempts.Finish();
}

void Equipment::ChangeTool()
{
    const Operation& operation = m_core.GetCurrentOperation();
    // The same operation again, so all its tools are made anew.
    if (m_core.previousOperation == &operation)
        m_tools.Forget();
    // Taken before the tools are drawn, as ShowSpindles compares with it later.
    m_isSpindleStopped = IsSpindleStopped();
    m_tools.Change(operation);
    m_core.dispatcher.NotifyChangedTools();
}

void Equipment::ApplyTransforms()
{
    const Operation& operation = m_core.GetCurrentOperation();
    const bool takesGeometries = m_core.HasTfAxis();
    // The operation's own transforms come first, then those kept beside it. The vectors may be
    // shorter than the programme: with three entries, an operation of index 3 gets only its own.
    m_motion.ApplyNamedTransforms(operation.transforms, takesGeometries);
    if (operation.index < m_transforms.size())
        m_motion.ApplyNamedTransforms(m_transforms[operation.index], takesGeometries);
    if (operation.index < m_geometryTransforms.size())
        m_motion.ApplyGeometryTransforms(m_geometryTransforms[operation.index]);
}

std::vector<Equipment::Transforms>& Equipment::GetOperationTransforms()
{
    // Told before the caller writes through the reference. Fetch it again for each change, since
    // later writes through a kept one are not reported.
    if (m_core.toolpaths != nullptr)
        m_core.toolpaths->OnPartsMoved();
    return m_transforms;
}

void Equipment::MeasureTools()
{
    m_toolOffsets = MeasureToolOffsets(m_core);
    m_parallelAxes = FindFixedParallelRotaryAxes(m_core);
}

bool Equipment::IsSpindleStopped() const
{
    constexpr float Tolerance = 1e-6F; // in turns per minute
    const Core::Move* const move = m_core.GetCurrentMove();
    // No move counts as stopped. The sign is dropped, so -500 turns as much as 500 does.
    return move == nullptr || std::abs(move->GetSpindleSpeed()) <= Tolerance;
}

void Equipment::ShowSpindles()
{
    const bool isStopped = IsSpindleStopped();
    // While the display is off the stored state stays as it was, so switching it on again still
    // finds the difference.
    if (!m_showsSpindles || m_core.GetCurrentMove() == nullptr || isStopped == m_isSpindleStopped)
        return;
    m_isSpindleStopped = isStopped;
    const rovan::vxNameMap& objects = m_core.processor.GetObjectMap();
    for (const vxRovanToolData& tool : m_core.GetCurrentOperation().tools)
        m_view.UpdateObjectGraphics(*rovan::vxRovanMachDef::GetObject<rovan::mkdHeldTool>(tool.name, objects));
}

void Equipment::TakeProgramme()
{
    m_parts.Clear();
    m_loadedTransforms = FindTakeOverTransforms(m_core);
    m_transforms = m_loadedTransforms;
    // One empty entry for each operation, so that both vectors take the same index.
    m_geometryTransforms.assign(m_transforms.size(), {});
}

/// Handlers hear of it when all is done: they may raise.
void Equipment::RemoveMountedObjects()
{
    const auto machine = m_core.machine.GetMachineDefinition();
    if (!machine || machine->GetObjectsToClear().empty())
        return;
    {
        const vxRovanAutomaticRenderingGuard changesWait(m_core.simulation, false);
        m_parts.Leave();
        // After Leave. With the list empty, UpdateMountings returns at once.
        machine->SetObjectsToClear({});
        m_motion.RefreshAxisTable();
    }
    m_core.dispatcher.NotifyChangedMachineDefinitionAxes();
    m_core.dispatcher.NotifyChangedHeads();
}

void Equipment::Forget()
{
    m_loadedTransforms.clear();
    m_transforms.clear();
    m_geometryTransforms.clear();
    m_toolOffsets.clear();
    m_parallelAxes.reset();
    m_tools.Forget();
    m_tools.GiveBackColours();
}

void Equipment::Rewind()
{
    // Compared first, because GetOperationTransforms tells the toolpaths that parts have moved.
    if (m_transforms != m_loadedTransforms)
        GetOperationTransforms() = m_loadedTransforms;
    m_geometryTransforms.assign(m_transforms.size(), {});
    // On the first operation already, the tools can stay. Needs a loaded programme.
    if (m_core.position.operation != m_core.programme->operations->GetOperationAt(0))
        m_tools.Forget();
}

} // namespace shell
