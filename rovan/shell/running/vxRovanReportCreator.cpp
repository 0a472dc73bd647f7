/*
 * Makes the report of a simulation in one of two ways. CreateReport runs the whole programme by
 * itself and afterwards restores metrics, place, rendering and stops; FollowNextRun only attaches
 * a handler, restarts, and leaves the run to its caller. In both, MakeReport first enters the
 * figures known from the toolpath, and a vxRovanReportCreatorNotificationHandler then accompanies
 * the run. The host is called on the way and may load another programme, so the shared pointer
 * taken at the start is compared before going on.
 */
#include <rovan/shell/running/vxRovanReportCreator.h>

#include <rovan/control/measures/vxRovanDynamicMoveInfo.h>
#include <rovan/control/measures/vxRovanSimulationMovesCache.h>
#include <rovan/errors/vxRovanException.h>
#include <rovan/errors/vxRovanTimeBasedException.h>
#include <rovan/messages/LogErrors.h>
#include <rovan/messages/vxRovanResource.h>
#include <rovan/messages/vxRovanUtils.h>
#include <rovan/messages/vxRovanUtilsForAutomation.h>
#include <rovan/messages/warningkinds.h>
#include <rovan/notify/NotificationLevel.h>
#include <rovan/notify/vxPluginNotificationPreservingProgressHandlerDecorator.h>
#include <rovan/report/programmesummary.h>
#include <rovan/report/reportforms.h>
#include <rovan/settings/vxRovanIniParams.h>
#include <rovan/shell/running/vxRovanReportCreatorNotificationHandler.h>
#include <rovan/toolpath/ShownToolpaths.h>
#include <rovan/verification/StockCutting.h>

#include <misc/core/Attempts.h>
#include <misc/messages/codes.h>

#include <ctime>

using rovan::LogErrors;
using rovan::report::ProgrammeSummary;
using shell::Scope;

namespace
{

/// Local, as strftime writes it.
misc::vxstring FormatTime(std::time_t time, const char* form)
{
    std::tm local{};
    // Writes into the caller's own struct, where std::localtime would share one with other
    // threads.
    localtime_r(&time, &local);
    char text[40] = {};
    static_cast<void>(std::strftime(text, sizeof text, form, &local));
    return {static_cast<const char*>(text)};
}

using StockParams = vxRovanSimulationReport::verifierConfigurationParams;

std::vector<misc::vxAutoPointer<StockParams>> DescribeStocks(const rovan::StockCutting* verification)
{
    std::vector<misc::vxAutoPointer<StockParams>> stocks;
    // Without verification the report simply lists no stocks.
    if (verification == nullptr)
        return stocks;
    for (const auto& [model, parts, box] : verification->GetStockInfos())
        stocks.push_back(misc::MakeAutoPointer<StockParams>(
            StockParams{model, parts, box.min.x, box.min.y, box.min.z, box.max.x, box.max.y, box.max.z}));
    return stocks;
}

/// A host that has its moves shown in time sees them also now, unless its tests are in a hurry.
bool IsToBeSeen(const shell::Core& core)
{
    return core.settings.metrics != shell::Metrics::Kind::MoveBased &&
           !vxRovanIniParams::GetIniBool(vxRovanIniParams::GetCurrentSettingsKey(),
                                         u"InterpolatedModeTestingInFastForwardMode",
                                         false,
                                         vxRovanUtilsForAutomation::GetIniFileNameForAutomation());
}

} // namespace

vxRovanReportCreator::Programme vxRovanReportCreator::GetProgramme() const
{
    // There must be a programme; this only turns away one without operations.
    if (m_core.programme->operations->Empty())
        throw exceptions::vxRovanException(codes::NoOperationDefined, u"No operation is defined");
    return m_core.programme;
}

vxRovanReportCreator::Report vxRovanReportCreator::CreateReport(vxIProgressDialogHandler* progress,
                                                                const std::function<void()>& atEnd)
{
    // Also refuses an empty programme before any progress is shown.
    const std::uint32_t moveCount = GetProgramme()->operations->GetTotalMoveEntryCount();
    rovan::vxPluginNotificationPreservingProgressHandlerDecorator shownProgress(m_core.dispatcher, progress);
    shownProgress.Reset();
    shownProgress.SetInfo(rovan::Messages::GetMsg(u"vxRovan", 164));
    shownProgress.Show();
    shownProgress.SetStepCount(moveCount);
    // A run that is still going on would otherwise mix with the one that is to be reported.
    End();

    const Programme programme = GetProgramme(); // the host may have loaded another one meanwhile
    const Report report = MakeReport(Summarize(programme));
    Simulate(programme, report, shownProgress, atEnd);
    return report;
}

vxRovanReportCreator::Report vxRovanReportCreator::FollowNextRun()
{
    const Report report = MakeReport(Summarize(GetProgramme()));
    report->SetSimulationMetrics(m_core.settings.metrics);
    const auto handler =
        misc::MakeAutoPointer<vxRovanReportCreatorNotificationHandler>(m_core, m_rooms.collisions, report, nullptr);
    // Only a failure removes the handler. After success it stays with the dispatcher, and the
    // report goes on filling while the caller runs the simulation.
    const auto leavesOnFailure = Scope(
        [&](bool isFailing)
        {
            if (isFailing)
                m_core.dispatcher.RemoveHandler(handler);
        });
    // Before the restart, so that the handler also hears what the restart announces, such as load
    // warnings.
    m_core.dispatcher.AddHandler(handler);
    m_rooms.metrics.GetSimulationController()->Reset();
    Restart(*handler);
    return report;
}

/// A stock that can't be cut is no reason to leave all else unchecked: the report tells of it.
void vxRovanReportCreator::Restart(vxRovanReportCreatorNotificationHandler& handler)
{
    const misc::Attempts stocks = m_running.Restart();
    try
    {
        // Throws what the restart has collected. By then all else has started again, so the run
        // can follow after the error is noted.
        stocks.Finish();
    }
    catch (const misc::vxException& error)
    {
        handler.OnSimulationError(error);
    }
}

/// The scopes end in the opposite order: first the run, so that nothing that follows sets it going again.
void vxRovanReportCreator::Simulate(const Programme& programme, const Report& report,
                                    vxIProgressDialogHandler& progress, const std::function<void()>& atEnd)
{
    // Each scope reads the old value when it is made, so it has to stand before the line that
    // changes that value. This one is first and so ends last: the place is restored while the
    // metrics of the run still hold.
    const auto sameMetrics = Scope([this, before = m_core.settings.metrics](bool /*isFailing*/)
                                   { LogErrors([&] { m_rooms.metrics.SetSimulationMetrics(before); }); });
    // By the time this runs, the notification level below has ended, so the return isn't limited
    // to its audience.
    const auto samePlace = Scope([this, &programme, before = m_navigation.GetPlaceByHand()](bool /*isFailing*/)
                                 { LogErrors([&] { ReturnTo(programme, before); }); });
    const auto sameRendering =
        Scope([this, before = m_core.simulation.SetAutomaticRendering(IsToBeSeen(m_core), false, false)](bool isFailing)
              { LogErrors([&] { m_core.simulation.SetAutomaticRendering(before, isFailing, false); }); });
    const auto sameStops = Scope([this, before = m_navigation.StopsAtProgramStops()](bool /*isFailing*/)
                                 { m_navigation.SetStopsAtProgramStops(before); });
    // Nobody would continue after a pause, and the loop in Run would end at the first programme
    // stop with the rest unchecked.
    m_navigation.SetStopsAtProgramStops(false);
    const NotificationLevel level(m_core.dispatcher, NotificationLevel::Audience::Verification);
    if (m_core.toolpaths != nullptr) // whose marks are to be there afterwards
        m_core.dispatcher.AddHandler(m_core.toolpaths->GetFollower());
    const auto end = Scope([this](bool /*isFailing*/) { LogErrors([this] { End(); }); });

    const auto handler =
        misc::MakeAutoPointer<vxRovanReportCreatorNotificationHandler>(m_core, m_rooms.collisions, report, &progress);
    m_core.dispatcher.AddHandler(handler);
    // In automation the host's metrics stay. Otherwise the run goes by moves, whatever is set, and
    // sameMetrics puts the setting back.
    if (!vxRovanUtils::IsAutomationModeEnabled())
        m_rooms.metrics.SetSimulationMetrics(shell::Metrics::Kind::MoveBased);
    // Only after the possible change above, so that the report names the metrics that the run
    // really uses.
    report->SetSimulationMetrics(m_core.settings.metrics);
    m_rooms.metrics.GetSimulationController()->Reset();
    Restart(*handler);
    Run(programme, *handler);
    handler->Finish();
    // Called while the simulation still stands at its end, before any scope takes it back; this is
    // when SimulateAllAndWriteReport saves the stocks. A run that took no time doesn't get here.
    if (atEnd && report->GetRunningTime() > 0)
        atEnd();
}

/// Stops of the programme don't pause it: nobody would go on.
void vxRovanReportCreator::Run(const Programme& programme, const vxRovanReportCreatorNotificationHandler& handler)
{
    if (m_core.programme != programme) // the host's progress handler may do anything
        return;
    m_core.facade.RunSimulation(false);
    m_core.simulation.GetMeasures().SetTicking(false);
    // Drives the simulation from here, tick by tick, until its status is no longer Running. The
    // programme is compared first, as a handler can replace it within any tick, and IsStuck ends a
    // run that would otherwise stay in the loop.
    while (m_core.programme == programme && m_core.status == vxRovanSimulationStatus::Running && !handler.IsStuck())
        m_rooms.metrics.GetSimulationController()->Tick();
}

void vxRovanReportCreator::End()
{
    // The check spares a stopped simulation another stop, since this is called both before the run
    // and after it.
    if (m_core.status != vxRovanSimulationStatus::Stopped)
        m_core.facade.StopSimulation(false);
}

void vxRovanReportCreator::ReturnTo(const Programme& programme, const shell::Navigation::PlaceByHand& place)
{
    // A place belongs to the operations of its programme and means nothing in another one.
    if (m_core.programme == programme)
        m_navigation.ReturnTo(place);
}

ProgrammeSummary vxRovanReportCreator::Summarize(const Programme& programme)
{
    // Stays empty when the times can't be used, and Summarize then gets a null pointer for them.
    // Other errors aren't caught here and end the report.
    shell::Metrics::TimeTable times;
    try
    {
        times = m_rooms.metrics.GetTimeInfoPointer();
    }
    catch (const exceptions::vxRovanTimeBasedException&)
    {
        // the moves have no usable times
    }
    return rovan::report::Summarize(
        *programme->operations, times.Get(), *m_rooms.metrics.GetSimulationMovesCache(), m_core.machine.GetUnits());
}

vxRovanReportCreator::Report vxRovanReportCreator::MakeReport(const ProgrammeSummary& summary) const
{
    using rovan::report::FormatDuration;
    // Taken once for both texts: with two readings around midnight, 23:59:59 could be paired with
    // the date of the next day.
    const std::time_t now = std::time(nullptr);
    const vxRovanCollisionDetectionParameters& checks = m_rooms.collisions.GetCollisionDetectionParameters();
    auto report = misc::MakeAutoPointer<vxRovanSimulationReport>(
        FormatTime(now, "%H:%M:%S"),
        FormatTime(now, "%Y-%m-%d"),
        m_core.machine.GetUnits(),
        summary.tools,
        summary.operations,
        m_rooms.collisions.ChecksMoves(),
        static_cast<float>(m_rooms.collisions.GetCollisionDetectionTolerance()),
        checks.GetMode() == vxRovanCollisionDetectionParameters::Dynamic,
        DescribeStocks(m_core.verification));
    // The report is new, so warnings from the load, which came before it, have to be entered by
    // hand.
    for (const misc::vxstring& text : m_core.machine.GetWarnings())
        report->AddWarning({rovan::LoadWarning, text});
    unsigned int blocks = 0;
    unsigned int moves = 0;
    // The report wants totals, the summary has them by operation: 120 and 80 blocks are entered as
    // 200.
    for (const auto& [number, operation] : summary.operations)
    {
        blocks += operation.no_blocks;
        moves += operation.no_nci;
    }
    report->SetNumberOfBlocks(blocks);
    report->SetNumberOfNciMoves(moves);
    // From here on these are figures of the toolpath, worked out before the run, and not measured
    // during it.
    report->SetOverallToolPathLength(summary.length);
    report->SetOverallToolPathFeedLength(summary.feedLength);
    report->SetOverallToolPathRapidLength(summary.rapidLength);
    report->SetOverallCuttingTime(FormatDuration(summary.cuttingTime));
    report->SetOverallDwellTime(FormatDuration(summary.dwellTime));
    report->SetOverallToolChangingTime(FormatDuration(summary.toolChangingTime));
    report->SetOverallWorkingTime(FormatDuration(summary.workingTime));
    report->SetOverallMovingTime(FormatDuration(summary.movingTime));
    // Times count from the beginning of the programme, not from the time of day given above, so
    // the start is zero.
    report->SetOverallStartTime(FormatDuration(0));
    report->SetOverallEndTime(FormatDuration(summary.endTime));
    return report;
}
