#include <rovan/shell/running/Running.h>

#include <rovan/control/vxRovanAutomaticRenderingGuard.h>
#include <rovan/errors/vxRovanException.h>
#include <rovan/messages/applicationlog.h>
#include <rovan/messages/vxIProgressDialogHandler.h>
#include <rovan/messages/vxRovanResource.h>
#include <rovan/messages/vxRovanUtils.h>
#include <rovan/messages/warningkinds.h>
#include <rovan/notify/NotificationLevel.h>
#include <rovan/report/vxRovanSimulationReportXMLWriter.h>
#include <rovan/shell/core/guards.h>
#include <rovan/shell/running/vxRovanReportCreator.h>
#include <rovan/verification/StockCutting.h>

#include <misc/core/numbertext.h>

#include <algorithm>
#include <optional>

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
    if (!m_reportsAutomatedRun || m_isReporting || !vxRovanUtils::IsAutomationModeEnabled())
        return true;
    const std::shared_ptr<const Programme> programme = m_core.programme;
    const auto reporting = Change(m_isReporting, true); // a handler may run the simulation, too
    m_lastReport = vxRovanReportCreator(m_core, m_rooms, m_navigation, *this).FollowNextRun();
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
void Running::RestartSimulation()
{
    m_rooms.collisions.Rewind();
    const std::shared_ptr<Programme> programme = m_core.programme;
    if (programme->operations->Empty())
        return;
    m_core.hasAppliedHostMove = false;
    m_core.dispatcher.NotifyBeginRestart();
    if (m_core.programme != programme)
        return;

    const vxRovanAutomaticRenderingGuard changesWait(m_core.simulation, false);
    for (const auto& operation : programme->operations->GetOperations())
        operation->ClearMoveMarks();
    m_rooms.toolPoint.ResetRTCPStatus();
    const bool wasInFirstOperation = m_core.position.operation == programme->operations->GetOperationAt(0);
    {
        const auto noChecks = CollisionControlOff(m_rooms.collisions);
        ReturnToStart(*programme);
        if (m_core.programme != programme)
            return;
        AnnounceRestart();
        if (m_core.programme == programme && wasInFirstOperation) // else the change of operation has told of that
            AnnounceFirstOperation(*programme);
    }
    if (m_core.programme == programme)
        GoToProgrammeInitialPosition();
}

void Running::ReturnToStart(const Programme& programme)
{
    Core::Operation& first = *programme.operations->GetOperationAt(0);
    const bool hasStart = programme.start.move.GetAxisCount() != 0;
    m_rooms.material.meshes.Rewind();
    m_rooms.material.equipment.Rewind();
    {
        const vxRovanCollisionUpdateGuard noChecks(m_rooms.collisions, true);
        std::optional<NotificationLevel> silence; // the handlers hear of the start position, which follows
        if (hasStart && m_core.position.operation == &first && m_navigation.HasEquipment())
            silence.emplace(m_core.dispatcher, NotificationLevel::Audience::Nobody);
        m_navigation.SetCurrentMove({&first, first.moves.begin()}, false);
    }
    if (m_core.programme.get() != &programme)
        return;
    if (hasStart)
    {
        m_rooms.motion.ApplyMoveToKinematics(programme.start.axisNames, programme.start.move);
        m_navigation.OnCurrentMoveChanged();
        if (m_core.programme.get() != &programme)
            return;
    }
    m_rooms.material.transfer.Rewind();
    m_rooms.material.clamping.Rewind();
}

void Running::AnnounceRestart()
{
    m_core.dispatcher.NotifyGougeExcessReportInvalidate();
    if (m_core.verification != nullptr)
        m_core.verification->Restart();
    m_core.dispatcher.NotifyRestart();
    AnnounceLoadWarnings();
}

void Running::AnnounceFirstOperation(const Programme& programme)
{
    constexpr std::uint64_t RTCPWarning = 1000;
    constexpr std::uint32_t RTCPWarningText = 263;
    m_navigation.AnnounceWarnings(programme, *programme.operations->GetOperationAt(0));
    m_rooms.toolPoint.SynchronizeRTCP();
    if (const ToolPoint::Setting setting = m_rooms.toolPoint.GetCurrentRTCPModeSetting();
        setting != nullptr && !setting->status.isValid)
        m_core.Warn(RTCPWarning, RTCPWarningText);
}

/// Every move on the way is simulated, since the stock is cut there.
void Running::GoToProgrammeInitialPosition()
{
    const std::shared_ptr<Programme> programme = m_core.programme;
    if (programme->initialPosition == nullptr || m_core.GetCurrentMove() == nullptr)
        return;
    const auto [number, moveCount] = *programme->initialPosition;
    const auto& operations = programme->operations->GetOperations();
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
    const std::uint64_t target = (*start)->moves.front().GetNciNr() + moveCount;
    const auto controller = m_rooms.metrics.GetSimulationController();
    for (std::uint32_t before = 0; m_core.programme == programme && m_core.GetCurrentNciNr() < target &&
                                   std::exchange(before, m_core.GetCurrentNciNr()) != m_core.GetCurrentNciNr();)
        controller->GoNStepsForward(1, false, true);
}

void Running::AnnounceLoadWarnings()
{
    const std::shared_ptr<const Programme> programme = m_core.programme;
    for (const misc::vxstring& text : programme->loadWarnings)
        m_core.dispatcher.NotifyWarningMessage({rovan::LoadWarning, text});
}

Running::Report Running::SimulateAllAndCreateReport(vxIProgressDialogHandler* progress)
{
    if (m_isReporting)
        throw exceptions::vxRovanException(0, u"Another report is being made.");
    {
        const auto reporting = Change(m_isReporting, true);
        m_lastReport = vxRovanReportCreator(m_core, m_rooms, m_navigation, *this).CreateReport(progress);
    }
    const Report report = m_lastReport;
    m_core.dispatcher.NotifyReportCreated();
    return report;
}

void Running::SimulateAllAndWriteReport(const misc::vxstring& path, vxIProgressDialogHandler* progress)
{
    if (!path.empty())
        rovan::vxRovanSimulationReportXMLWriter::RequireFolder(path); // the run may take hours
    const Report report = SimulateAllAndCreateReport(progress);
    if (progress != nullptr)
    {
        progress->Reset();
        progress->SetInfo(rovan::Messages::GetMsg(u"vxRovan", 163));
    }
    if (!path.empty())
        rovan::vxRovanSimulationReportXMLWriter(path, *report).Write();
    RestartSimulation();
}

} // namespace shell
