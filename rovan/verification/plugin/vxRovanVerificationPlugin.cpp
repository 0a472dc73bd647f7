/*
 * Keeps the stocks cut in step with the simulation by turning notifications and calls into work
 * for the objects it owns. Handler receives what the dispatcher sends and passes it on; a new
 * programme leads to Begin, which renews the stocks at the programme's start, after which
 * SynchronizePosition cuts up to where the simulation stands. Cuts may wait in batches, so they
 * are executed before stocks are drawn, reported on or completed. Handlers can move the simulation
 * or begin anew during such work, so position and progress are looked at again afterwards.
 */
#include <rovan/verification/plugin/vxRovanVerificationPlugin.h>

#include <rovan/messages/vxIProgressDialogHandler.h>
#include <rovan/messages/vxRovanResource.h>
#include <rovan/messages/vxRovanUtils.h>
#include <rovan/notify/vxRovanNotificationDispatcher.h>
#include <rovan/settings/vxRovanStartUpParams.h>
#include <rovan/verification/plugin/presentationfiles.h>
#include <rovan/verification/stack/vxRovanVerifierLibrary.h>

#include <misc/core/Attempts.h>
#include <misc/core/ValueScope.h>

#include <algorithm>
#include <iterator>

namespace rovan
{
namespace
{

/// The user hears at once of one that can't be loaded, and not when the first stock is to be cut.
void TryVerifier()
try
{
    static_cast<void>(vxRovanVerifierLibrary::CreateVerifier());
}
catch (const misc::vxException& error)
{
    vxRovanUtils::vxMessageBox(error.GetMessage());
    // Passed on so that the constructor fails too, before it has registered the handler.
    throw;
}

} // namespace

/// Hears what concerns the stocks, before any handler of the host.
class vxRovanVerificationPlugin::Handler final : public vxRovanPluginNotificationHandler
{
public:
    explicit Handler(vxRovanVerificationPlugin& plugin) : m_plugin(plugin) {}

    void OnChangedSimulationState(vxRovanSimulationStatus& status) override
    {
        m_plugin.OnChangedSimulationState(status);
    }
    void OnLastSimulationStepCompleted() override
    {
        // The waiting cuts have to be in the stocks before these complete them.
        m_plugin.m_progress.ExecuteCuts();
        m_plugin.m_stocks.ForEach([](vxRovanVerification& stock) { stock.CompleteSimulationCuts(); });
    }
    void OnChangedToolPathPosition() override { m_plugin.SynchronizePosition(); }
    void OnChangedTools() override { m_plugin.m_stocks.CollectTools(); }
    void OnChangedHeads() override
    {
        m_plugin.m_stocks.CollectTools();
        m_plugin.m_stocks.ForEach([](vxRovanVerification& stock) { stock.UpdateStockPresence(); });
    }
    void OnToolPathInvalidated() override { m_plugin.OnToolPathInvalidated(); }
    void OnNewToolPathLoaded() override { m_plugin.OnNewToolPathLoaded(); }
    void OnMachineDefinitionInvalidated() override { m_plugin.OnMachineDefinitionInvalidated(); }
    void OnCreatePresentation(std::vector<vxRovanDependence>& files) override
    {
        if (m_plugin.m_stocks.GetCount() > 0)
            std::ranges::move(MakePresentationFiles(m_plugin.m_stocks), std::back_inserter(files));
    }
    void OnGougeReport(vxRovanDeviationReport& report) override { Report(report, DeviationReporter::Kind::Gouges); }
    void OnExcessReport(vxRovanDeviationReport& report) override { Report(report, DeviationReporter::Kind::Excesses); }
    void OnGougeExcessReportInvalidate() override
    {
        // Without marks or shown deviations there is nothing to take off. Otherwise the operation
        // of the last move that was cut whole bounds the walk over the moves.
        if (m_plugin.m_reporter.HasReported())
            m_plugin.m_reporter.Invalidate(m_plugin.m_progress.GetLastWholeMove().operation);
    }
    void OnVisibilityChanged() override
    {
        m_plugin.m_stocks.ForEach([](vxRovanVerification& stock) { stock.SyncChunkAppearance(); });
    }
    void OnRender() override { m_plugin.OnRender(); }

private:
    void Report(vxRovanDeviationReport& report, DeviationReporter::Kind kind)
    {
        // Cuts that still wait would be missing from the report, so they are made first. What
        // ReportAll sends out arrives here too.
        m_plugin.m_progress.ExecuteCuts();
        m_plugin.m_reporter.AppendTo(report, kind);
    }

    vxRovanVerificationPlugin& m_plugin;
};

vxRovanVerificationPlugin::vxRovanVerificationPlugin(VerifiedSimulation& simulation, const vxRovanStartUpParams& params)
    : m_simulation(simulation),
      m_meshAdjustment{params.IsMeshRuntimeAdjustmentEnabled(), params.GetMeshRuntimeAdjustmentLevel()},
      m_handler(misc::MakeAutoPointer<Handler>(*this)),
      m_stocks(simulation),
      m_batches(simulation, m_stocks),
      m_reporter(simulation, m_stocks),
      m_progress(simulation, m_stocks, m_batches, [this] { m_reporter.ReportAll(); }),
      m_animation(simulation, m_stocks)
{
    // Has to come before TryVerifier, which makes its verifier from the library set here.
    vxRovanVerifierLibrary::SetPath(params.GetVerifierFileName());
    TryVerifier();
    m_stocks.GetSettings().iniFile = params.GetVerifierGUIIniFileName();
    // Registered last: if a step above throws, the dispatcher isn't left with a handler whose
    // plugin was never finished.
    m_simulation.GetNotificationDispatcher().SetVerificationHandler(m_handler);
}

vxRovanVerificationPlugin::~vxRovanVerificationPlugin()
{
    // The handler refers to this object and its parts, so the dispatcher must let go of it before
    // they are destroyed.
    m_simulation.GetNotificationDispatcher().RemoveHandler(m_handler);
}

/// While it is off, the machine is as if it had never been on: a stock that isn't cut any more would hide contacts.
void vxRovanVerificationPlugin::SetEnabled(bool isEnabled)
{
    // Switching off ends a probe and makes the waiting cuts while m_isEnabled is still true.
    // Switching on without stocks starts anew through Begin; with stocks there,
    // SynchronizePosition catches up on what they have missed. Each step is tried even when one
    // before it has failed.
    misc::Attempts attempts;
    if (m_isEnabled && !isEnabled)
    {
        attempts.Try([this] { OnBeforeApply(); });
        attempts.Try([this] { ExecutePendingCuts(); });
    }
    m_isEnabled = isEnabled;
    attempts.Try([&] { m_stocks.ForEach([&](vxRovanVerification& stock) { stock.SetShown(isEnabled); }); });
    if (m_isEnabled && m_stocks.GetCount() == 0 && m_simulation.GetPosition().operation != nullptr)
        attempts.Try([this] { Begin(nullptr); });
    else
        attempts.Try([this] { SynchronizePosition(); });
    attempts.Finish();
}

void vxRovanVerificationPlugin::SynchronizePosition()
{
    if (m_isEnabled)
        m_progress.Follow();
}

/// On a walk to where the simulation stands, batches are as large as in a long run.
void vxRovanVerificationPlugin::ExecutePendingCuts()
{
    if (!m_progress.IsCatchingUp())
        m_progress.ExecuteCuts();
}

void vxRovanVerificationPlugin::ShowCuts(const std::function<void()>& draw)
{
    constexpr std::uint32_t ManyMoves = 100; // since the last picture
    ExecutePendingCuts();
    const std::uint32_t number = GetLastVerifiedNciNr();
    // If the last picture was at move 250, one at move 350 is hurried and one at 349 isn't. After
    // a jump back to move 50 it isn't either. The new number is stored in each case.
    const bool isHurried = number >= std::exchange(m_shownNumber, number) + ManyMoves;
    const auto setHurried = [this](bool isOn)
    { m_stocks.ForEach([&](vxRovanVerification& stock) { stock.SetHurried(isOn); }); };
    setHurried(isHurried);
    misc::Attempts attempts;
    attempts.Try([&] { draw(); });
    // Reached also when draw throws, since the failure waits for Finish; otherwise the stocks
    // would stay hurried.
    setHurried(false);
    attempts.Finish();
}

std::uint32_t vxRovanVerificationPlugin::GetLastVerifiedNciNr() const
{
    const opCollection::MovePlace last = m_progress.GetLastWholeMove();
    return last.move.IsEnd() ? 0 : last.move->GetNciNr();
}

std::uint32_t vxRovanVerificationPlugin::GetTotalCutCount() const
{
    std::uint32_t count = 0;
    m_stocks.ForEach([&](const vxRovanVerification& stock) { count += stock.GetCutCount(); });
    return count;
}

std::vector<StockCutting::StockInfo> vxRovanVerificationPlugin::GetStockInfos() const
{
    std::vector<StockInfo> infos;
    m_stocks.ForEach(
        [&](const vxRovanVerification& stock)
        { infos.push_back({stock.GetWorkpieceModel(), stock.GetCutPartsMask(), stock.GetStockBoundingBox()}); });
    return infos;
}

bool vxRovanVerificationPlugin::HasFailedStock() const
{
    return m_stocks.HasAny([](const vxRovanVerification& stock) { return stock.HasFailed(); });
}

vxIProgressDialogHandler* vxRovanVerificationPlugin::SetProgressHandler(vxIProgressDialogHandler* handler)
{
    // The former handler is handed back, so that a caller can restore it later.
    return std::exchange(m_progressHandler, handler);
}

void vxRovanVerificationPlugin::RefreshToolColours()
{
    m_stocks.ForEach([](vxRovanVerification& stock) { stock.SendToolColors(); });
}

/// It has the colour of what stands out only when nothing else colours it.
void vxRovanVerificationPlugin::HighlightObject(const misc::vxstring& name, bool isOn)
{
    const CutStocks::Stock stock = m_stocks.Find(name);
    if (stock == nullptr)
        return;
    if (isOn)
    {
        // try_emplace keeps an entry that is already there: when a stock is highlighted twice, its
        // own mode stays stored and isn't replaced by Solid. Switching off gives that mode back,
        // and does nothing without an entry.
        m_drawModes.try_emplace(name, stock->GetDrawMode());
        stock->SetDrawMode(vxRovanVerifier::DrawMode::Solid);
    }
    else if (const auto before = m_drawModes.extract(name))
        stock->SetDrawMode(before.mapped());
}

// From start to end

void vxRovanVerificationPlugin::Restart()
{
    Begin(nullptr);
}

/// Fresh stocks lack all that the programme has cut. So it is followed from its start, wherever the simulation stands.
void vxRovanVerificationPlugin::Begin(vxIProgressDialogHandler* progress)
{
    constexpr std::uint32_t Styles = 15;
    constexpr std::uint32_t Caption = 155;
    constexpr std::uint32_t Info = 187;
    if (progress != nullptr)
    {
        progress->AddStyles(Styles);
        progress->SetCaption(Messages::GetMsg(u"vxRovan", Caption));
        progress->SetInfo(Messages::GetMsg(u"vxRovan", Info));
        progress->Show();
    }
    m_progress.Forget();
    misc::Attempts attempts; // the other stocks are cut also when one can't be
    if (m_isEnabled && m_simulation.GetPosition().operation != nullptr)
    {
        attempts.Try([this] { m_batches.TakeProgramme(); });
        attempts.Try([this] { m_simulation.MakeCatchUp([this] { m_simulation.RewindMaterial(); }); });
        // Renewing and starting both need the simulation at the first move: the stocks are to be
        // as they are before any cut, and the progress takes the place where it starts as the one
        // to cut on from.
        attempts.Try([&] { WorkAtStart([&] { m_stocks.Renew(m_keepsMaterial, progress); }); });
        if (!m_progress.IsStarted()) // else a handler has begun anew
            attempts.Try([this] { WorkAtStart([this] { m_progress.StartHere(); }); });
    }
    else if (!m_keepsMaterial)
        attempts.Try([this] { m_stocks.PutAway(); });
    if (progress != nullptr)
        progress->Close();
    attempts.Try([this] { m_simulation.GetNotificationDispatcher().NotifyGougeExcessReportInvalidate(); });
    // The stocks are now at the start of the programme and the simulation may be far on; this cuts
    // what lies between.
    attempts.Try([this] { SynchronizePosition(); });
    attempts.Finish();
}

/// Nobody hears of the way there and back.
void vxRovanVerificationPlugin::WorkAtStart(const std::function<void()>& work)
{
    const auto programme = m_simulation.GetProgramme(); // which stays, also when a handler unloads it
    const SimulationPosition before = m_simulation.GetPosition();
    SimulationPosition start;
    start.operation = programme->GetOperationAt(0);
    if (start.operation != nullptr)
        start.move = start.operation->moves.begin();
    // From move 40, say, the simulation goes to the first move, the work is done, and it returns
    // to 40. When it is already at the start, the work is done on the spot. A failure on the way
    // to the start isn't caught here, so the work never runs at the wrong place.
    if (before.operation == nullptr || before.move == start.move)
        return work();
    m_simulation.MakeCatchUp([&] { m_simulation.GetWalk().ReturnTo(start); });
    misc::Attempts attempts;
    attempts.Try(work);
    if (m_simulation.GetPosition().move == start.move) // else a handler has gone on
        attempts.Try([&] { m_simulation.MakeCatchUp([&] { m_simulation.GetWalk().ReturnTo(before); }); });
    attempts.Finish();
}

void vxRovanVerificationPlugin::Unload()
{
    m_progress.Forget();
    // These modes belong to the stocks that are unloaded; a later stock of the same name must not
    // be given them.
    m_drawModes.clear();
    m_stocks.Unload();
}

// What it hears of the simulation

/// Who watches a standing simulation sees all that has been cut.
void vxRovanVerificationPlugin::OnChangedSimulationState(vxRovanSimulationStatus status)
{
    const bool isRunning = status == vxRovanSimulationStatus::Running;
    // At a stop the level goes back to 1 before the waiting cuts are made below, so they are made
    // with it.
    if (m_meshAdjustment.isOn)
        m_stocks.ForEach([&](vxRovanVerification& stock)
                         { stock.GetVerifier()->SetRuntimeAdjustmentLevel(isRunning ? m_meshAdjustment.level : 1); });
    if (!isRunning)
        ExecutePendingCuts();
}

void vxRovanVerificationPlugin::OnToolPathInvalidated()
{
    // With kept material, the stocks and their targets stay for the next programme, while the
    // settings and the progress of the old one are dropped all the same.
    m_stocks.ForgetStockSettings();
    m_progress.Forget();
    if (m_keepsMaterial)
        return;
    Unload();
    m_stocks.ForgetTargets();
}

void vxRovanVerificationPlugin::OnNewToolPathLoaded()
{
    m_stocks.TakeProgramme(m_keepsMaterial);
    Begin(m_progressHandler);
}

void vxRovanVerificationPlugin::OnMachineDefinitionInvalidated()
{
    // m_keepsMaterial doesn't count here, since the targets were found in the machine definition
    // that is no longer valid.
    Unload();
    m_stocks.ForgetTargets();
}

void vxRovanVerificationPlugin::OnRender()
{
    // Without new cuts there is nothing to show, and reports still hold. After new ones, the
    // notification below also reaches Handler, which drops this plugin's own marks.
    if (!m_progress.ExecuteCuts())
        return;
    m_stocks.ForEach([](vxRovanVerification& stock) { stock.ShowCuts(); });
    m_simulation.GetNotificationDispatcher().NotifyGougeExcessReportInvalidate();
}

} // namespace rovan
