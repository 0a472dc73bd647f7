/*
 * Starts and pauses runs, takes the simulation back to its beginning, and has reports made and
 * written. Restart is the centre: it rewinds contacts, material and stocks, goes to the first
 * operation and from there to the programme's initial position, and vxRovanReportCreator calls it
 * before the runs that it reports on. Handlers may replace the programme during a notification, so
 * methods hold the pointer they began with and compare it afterwards. Errors of the stocks are
 * collected in misc::Attempts, so that they don't cut a restart short. While m_isReporting is set,
 * no second report can begin.
 */
#include <rovan/shell/running/Running.h>

#include <rovan/control/vxRovanAutomaticRenderingGuard.h>
#include <rovan/errors/vxRovanException.h>
#include <rovan/messages/LogErrors.h>
#include <rovan/messages/vxIProgressDialogHandler.h>
#include <rovan/messages/vxRovanResource.h>
#include <rovan/messages/vxRovanUtils.h>
#include <rovan/messages/warningkinds.h>
#include <rovan/notify/NotificationLevel.h>
#include <rovan/report/vxRovanSimulationReportXMLWriter.h>
#include <rovan/shell/core/guards.h>
#include <rovan/shell/material/missingparts.h>
#include <rovan/shell/motion/applystart.h>
#include <rovan/shell/running/vxRovanReportCreator.h>
#include <rovan/verification/StockCutting.h>

#include <misc/core/Attempts.h>
#include <misc/core/ValueScope.h>
#include <misc/core/numbertext.h>
#include <misc/files/vxFileName.h>

#include <algorithm>
#include <iterator>
#include <optional>

using rovan::LogErrors;

namespace shell
{

void Running::RunSimulation(bool stopsAtProgramStops)
{
    m_navigation.SetStopsAtProgramStops(stopsAtProgramStops);
    if (PrepareAutomatedRun())
        m_rooms.metrics.GetSimulationController()->Run();
}

/// @returns false when a handler has unloaded the programme meanwhile
bool Running::PrepareAutomatedRun()
{
    // A run that a handler starts while the report is being prepared finds m_isReporting set and
    // goes straight on, instead of preparing once more.
    if (!m_reportsAutomatedRun || m_isReporting || !vxRovanUtils::IsAutomationModeEnabled())
        return true;
    // The copy keeps the old programme alive, so a new one can't get its address and pass for it
    // in the comparison below.
    const std::shared_ptr<const Programme> programme = m_core.programme;
    const misc::ValueScope reporting(m_isReporting, true); // a handler may run the simulation, too
    m_lastReport = vxRovanReportCreator(m_core, m_rooms, m_navigation, *this).FollowNextRun();
    // Cleared only now: if the preparation throws, the next run tries it again.
    m_reportsAutomatedRun = false;
    return m_core.programme == programme;
}

void Running::PauseSimulation()
{
    if (m_core.controller == nullptr)
        misc::ThrowNullAccess();
    m_core.controller->RequestPause();
}

/// A handler may unload the programme at any notification; the rest is left alone then.
misc::Attempts Running::Restart()
{
    m_rooms.collisions.Rewind();
    const std::shared_ptr<Programme> programme = m_core.programme;
    // What follows needs a first operation. Contacts have been rewound by then, even for an empty
    // programme.
    if (programme->operations->Empty())
        return {};
    m_core.hasAppliedHostMove = false;
    m_core.dispatcher.NotifyBeginRestart();
    if (m_core.programme != programme)
        return {};

    // Lasts until the end of the method, so it also covers the moves to the initial position.
    const vxRovanAutomaticRenderingGuard changesWait(m_core.simulation, false);
    for (const auto& operation : programme->operations->GetOperations())
        operation->ClearMoveMarks();
    m_rooms.toolPoint.ResetRTCPStatus();
    // Must be read before ReturnToStart, which makes the first operation the current one in any
    // case.
    const bool wasInFirstOperation = m_core.position.operation == programme->operations->GetOperationAt(0);
    misc::Attempts stocks;
    {
        // The block ends this before the way to the initial position is simulated.
        const auto noChecks = CollisionControlOff(m_rooms.collisions);
        ReturnToStart(*programme);
        if (m_core.programme != programme)
            return {};
        stocks = AnnounceRestart();
        if (m_core.programme == programme && wasInFirstOperation) // else the change of operation has told of that
            AnnounceFirstOperation(*programme);
    }
    if (m_core.programme == programme)
        GoToProgrammeInitialPosition();
    return stocks;
}

void Running::ReturnToStart(const Programme& programme)
{
    // Restart has made sure that there is one.
    Core::Operation& first = *programme.operations->GetOperationAt(0);
    const bool hasStart = programme.start.move.GetAxisCount() != 0;
    m_rooms.material.Rewind();
    {
        const vxRovanCollisionUpdateGuard noChecks(m_rooms.collisions, true);
        std::optional<NotificationLevel> silence; // the handlers hear of the start position, which follows
        // Otherwise handlers would see the first move and then a jump to the start. When the
        // operation changes, they aren't silenced, since that change tells them of the first
        // operation.
        if (hasStart && m_core.position.operation == &first && m_navigation.HasEquipment())
            silence.emplace(m_core.dispatcher, NotificationLevel::Audience::Nobody);
        m_navigation.SetCurrentMove({&first, first.moves.begin()}, false);
    }
    // The reference is still valid even if the programme was unloaded, because Restart holds it;
    // only its work is done.
    if (m_core.programme.get() != &programme)
        return;
    if (!hasStart)
        return;
    // Comes after the first move was set, which would otherwise overwrite the axis values of the
    // start.
    ApplyStart(m_core, m_rooms.motion, programme.start);
    m_navigation.OnCurrentMoveChanged();
}

/// @returns what keeps a stock from being cut
misc::Attempts Running::AnnounceRestart()
{
    misc::Attempts stocks;
    m_core.dispatcher.NotifyGougeExcessReportInvalidate();
    // A failure is kept for the caller, so the restart and the load warnings are announced all the
    // same.
    if (m_core.verification != nullptr)
        stocks.Try([this] { m_core.verification->Restart(); });
    m_core.dispatcher.NotifyRestart();
    AnnounceLoadWarnings();
    return stocks;
}

void Running::AnnounceFirstOperation(const Programme& programme)
{
    m_navigation.AnnounceWarnings(programme, *programme.operations->GetOperationAt(0));
    m_rooms.toolPoint.SynchronizeRTCP();
    m_rooms.toolPoint.WarnOfRefusal();
}

/// Every move on the way is simulated, since the stock is cut there.
void Running::GoToProgrammeInitialPosition()
{
    const std::shared_ptr<Programme> programme = m_core.programme;
    if (programme->initialPosition == nullptr || m_core.GetCurrentMove() == nullptr)
        return;
    const auto [number, moveCount] = *programme->initialPosition;
    const auto& operations = programme->operations->GetOperations();
    // Searches from the current operation on, because the loop below only goes forward and could
    // never reach an earlier one.
    const auto start = std::find_if(operations.begin() + static_cast<std::ptrdiff_t>(m_core.position.operation->index),
                                    operations.end(),
                                    [&, wanted = number](const auto& operation)
                                    { return operation->number == static_cast<std::uint32_t>(wanted); });
    if (start == operations.end())
    {
        rovan::WriteToLog(u"The programme starts in an operation that it doesn't have: " + misc::ToString(number));
        return;
    }

    const vxRovanAutomaticRenderingGuard changesWait(m_core.simulation, false);
    // Where the operation begins with move 101 and the count is 5, the target is 106.
    const std::uint64_t target = (*start)->moves.front().GetNciNr() + moveCount;
    const auto controller = m_rooms.metrics.GetSimulationController();
    // The exchange compares the move number with that of the round before: 1, then 2, goes on; 2
    // again ends the loop, as a step that gets nowhere would repeat forever. It also ends when a
    // handler has replaced the programme, whose target means nothing in another one.
    for (std::uint32_t before = 0; m_core.programme == programme && m_core.GetCurrentNciNr() < target &&
                                   std::exchange(before, m_core.GetCurrentNciNr()) != m_core.GetCurrentNciNr();)
        controller->GoNStepsForward(1, false, true);
}

void Running::AnnounceLoadWarnings()
{
    // A copy, since a handler may unload the programme while the warnings are being sent.
    std::vector<misc::vxstring> warnings = m_core.programme->loadWarnings;
    std::ranges::move(DescribeMissingParts(m_core), std::back_inserter(warnings));
    for (const misc::vxstring& text : warnings)
        m_core.dispatcher.NotifyWarningMessage({rovan::LoadWarning, text});
}

Running::Report Running::SimulateAllAndCreateReport(vxIProgressDialogHandler* progress)
{
    const Report report = SimulateAll(progress, {});
    m_core.dispatcher.NotifyReportCreated();
    return report;
}

/// @param atEnd has the stocks as they are then. Whoever wants that starts again afterwards; others find them as they
/// were cut up to here
Running::Report Running::SimulateAll(vxIProgressDialogHandler* progress, const std::function<void()>& atEnd)
{
    if (m_isReporting)
        throw exceptions::vxRovanException(0, u"Another report is being made.");
    const misc::ValueScope reporting(m_isReporting, true);
    // Runs on success and on failure, while m_isReporting is still set. Errors are logged here,
    // because one that escaped during a failure would end the program.
    const Scope stocks(
        [&](bool isFailing)
        {
            if (isFailing || !atEnd)
                LogErrors([this] { RenewStocks(); });
        });
    m_lastReport = vxRovanReportCreator(m_core, m_rooms, m_navigation, *this).CreateReport(progress, atEnd);
    return m_lastReport;
}

void Running::RenewStocks()
{
    rovan::StockCutting* const verification = m_core.verification;
    if (verification != nullptr && verification->IsEnabled() &&
        verification->GetLastVerifiedNciNr() > m_core.GetCurrentNciNr())
        m_navigation.KeepPlaceByHand([=] { verification->Restart(); });
}

void Running::SimulateAllAndWriteReport(const ReportFiles& files, vxIProgressDialogHandler* progress)
{
    PrepareFiles(files);
    std::optional<vxRovanCollisionUpdateGuard> noChecks;
    if (files.report.empty() && !files.stock.empty()) // nobody would read of contacts
        noChecks.emplace(m_rooms.collisions, vxRovanCollisionUpdateGuard::Afterwards::Begin);
    misc::Attempts attempts; // the report is written also when the stock can't be saved
    // The stocks are saved inside the run's end, before the place from before is restored. Their
    // error waits in attempts, so that it doesn't count as a failure of the simulation.
    const Report report = SimulateAll(progress, [&] { attempts.Try([&] { SaveStocks(files); }); });
    m_core.dispatcher.NotifyReportCreated();
    if (progress != nullptr)
    {
        progress->Reset();
        progress->SetInfo(rovan::Messages::GetMsg(u"vxRovan", 163));
    }
    if (!files.report.empty())
        attempts.Try([&] { rovan::vxRovanSimulationReportXMLWriter(files.report, *report).Write(); });
    // Must precede attempts.Finish, which may throw: the simulation is to be back at its start
    // even when a file couldn't be written.
    const misc::Attempts stocks = Restart();
    LogErrors([&] { stocks.Finish(); }); // of which the report tells
    attempts.Finish();
}

/// The run may take hours, so what can't be written is refused now.
void Running::PrepareFiles(const ReportFiles& files)
{
    for (const misc::vxstring& file : {files.report, files.stock})
        if (!file.empty())
            rovan::vxRovanSimulationReportXMLWriter::RequireFolder(file);
    if (files.stock.empty())
        return;
    // Also lets SaveStocks use the verification without asking whether there is one.
    if (m_core.verification == nullptr || !m_core.verification->IsEnabled())
        throw exceptions::vxRovanException(0, u"No stock can be saved, since none is cut: the verification is off.");
}

void Running::SaveStocks(const ReportFiles& files)
{
    // The ending alone decides the form, and the tolerance matters only for "stl". An unknown
    // ending is logged and doesn't fail the run; an empty name is passed over in silence.
    const misc::vxstring kind = misc::vxFileName(files.stock, false).GetExtension();
    if (kind == u"wp")
        m_core.verification->SaveStocks(files.stock);
    else if (kind == u"stl")
        m_core.verification->ExportStocks(files.stock, files.tolerance);
    else if (!files.stock.empty())
        rovan::WriteToLog(u"Stocks are only saved in files that end with \"wp\" or \"stl\": " + files.stock);
}

} // namespace shell
