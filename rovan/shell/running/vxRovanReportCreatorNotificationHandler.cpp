/*
 * Turns what is heard during one simulated run into the events, warnings and figures of a report.
 * A new position is counted for its operation and compared with the furthest move reached so far,
 * which shows what moves were left out. Counts and ranges gather in the members until Finish
 * writes them. The last step calls Finish by itself and then leaves the dispatcher; whoever ends a
 * run earlier has to call it. Move pointers and operation indexes belong to the programme held
 * since construction, so positions and move events are ignored once the core has another.
 */
#include <rovan/shell/running/vxRovanReportCreatorNotificationHandler.h>

#include <rovan/messages/vxIProgressHandlerBase.h>
#include <rovan/messages/vxRovanResource.h>
#include <rovan/messages/vxRovanUtils.h>
#include <rovan/notify/vxRovanDeviationReport.h>
#include <rovan/report/copytimings.h>
#include <rovan/shell/collision/vxRovanShellCollisionControl.h>
#include <rovan/verification/StockCutting.h>

#include <misc/core/numbertext.h>

#include <platform/process.h>

#include <algorithm>
#include <numeric>

vxRovanReportCreatorNotificationHandler::vxRovanReportCreatorNotificationHandler(
    shell::Core& core, const vxRovanShellCollisionControl& checks, const Report& report,
    vxIProgressHandlerBase* progress)
    : m_core(core),
      m_checks(checks),
      m_programme(core.programme),
      m_report(report),
      m_progress(progress),
      m_positionCounts(core.programme->operations->size())
{
    // The memory in use before the first move counts for the peak too, and the measuring interval
    // starts here.
    MeasureMemory();
}

template <class Event, class... Details>
void vxRovanReportCreatorNotificationHandler::AddEvent(const Place& place, const Details&... details)
{
    // The place may belong to another programme by now, whose move numbers would mean nothing in
    // this report.
    if (m_core.programme != m_programme)
        return;
    const shell::Core::Move* const move = place.move;
    m_report->AddEvent(misc::MakeAutoPointer<Event>(move != nullptr ? move->GetNciNr() : 0,
                                                    move != nullptr ? move->GetBlockNr() : 0,
                                                    place.fraction,
                                                    move != nullptr ? move->GetComment() : misc::vxstring(),
                                                    details...));
}

void vxRovanReportCreatorNotificationHandler::OnCollisionEvent(const vxRovCollisionEvent& event,
                                                               OperationIterator /*operation*/, MoveIterator move,
                                                               const double& fraction)
{
    // The place is that of the given iterator and fraction, not the core's own. The current move
    // only tells whether there is a move to read at all.
    if (m_core.GetCurrentMove() != nullptr)
        AddEvent<vxRovanSimulationCollisionEvent>({move.GetPosition().Get(), fraction}, event);
}

void vxRovanReportCreatorNotificationHandler::OnProximityEvent(const vxRovProximityEvent& event,
                                                               OperationIterator /*operation*/, MoveIterator move,
                                                               const double& fraction)
{
    if (m_core.GetCurrentMove() != nullptr)
        AddEvent<vxRovanSimulationProximityEvent>({move.GetPosition().Get(), fraction}, event);
}

void vxRovanReportCreatorNotificationHandler::OnOutOfRangeEvent(const misc::vxstring& axis, const oorType& kind)
{
    AddEvent<vxRovanSimulationOutOfRangeEvent>(GetPlace(), static_cast<std::uint32_t>(kind), axis);
}

/// What no move has left there counts as none.
template <class Event>
void vxRovanReportCreatorNotificationHandler::AddDeviations(const vxRovanDeviationReport& report)
{
    // A plain cast would turn -1 into 4294967295. It becomes 0 instead, the number that AddEvent
    // also writes when there is no move.
    const auto getNumber = [](std::int32_t number) { return static_cast<std::uint32_t>(std::max(number, 0)); };
    for (const vxRovanDeviation& deviation : report.items)
        m_report->AddEvent(misc::MakeAutoPointer<Event>(getNumber(deviation.nciNumber),
                                                        getNumber(deviation.blockNumber),
                                                        deviation.text,
                                                        deviation.size,
                                                        deviation.position.x,
                                                        deviation.position.y,
                                                        deviation.position.z,
                                                        static_cast<std::int32_t>(deviation.toolNumber)));
}

void vxRovanReportCreatorNotificationHandler::OnGougeReport(vxRovanDeviationReport& report)
{
    AddDeviations<vxRovanSimulationVerifierGouge>(report);
}

void vxRovanReportCreatorNotificationHandler::OnExcessReport(vxRovanDeviationReport& report)
{
    AddDeviations<vxRovanSimulationVerifierExcess>(report);
}

void vxRovanReportCreatorNotificationHandler::OnWarningMessage(const misc::vxWarningMessage& warning)
{
    misc::vxstring generalText;
    misc::vxstring eventText;
    bool belongsToMove = false;
    vxRovanUtils::ConvertToGeneralWarningAndEventWarning(warning, generalText, eventText, belongsToMove);
    if (!generalText.empty())
        m_report->AddWarning({warning.kind, generalText});
    if (eventText.empty())
        return;
    const misc::vxWarningMessage event{warning.kind, eventText};
    const shell::Core::Operation* const operation = m_core.position.operation;
    // Either the move or the operation says where it happened. Operations count from 1 here: index
    // 2 is written as 3, and 0 stands for no operation.
    if (belongsToMove)
        AddEvent<vxRovanSimulationWarningEvent>(GetPlace(), 0U, event);
    else
        AddEvent<vxRovanSimulationWarningEvent>(
            {}, operation != nullptr ? static_cast<std::uint32_t>(operation->index) + 1 : 0, event);
}

/// The report tells of each error once, and so does the message box: the next thousand moves may fail alike.
void vxRovanReportCreatorNotificationHandler::OnSimulationError(misc::vxException error)
{
    constexpr unsigned int Exclamation = 0x30;
    const Place place = GetPlace();
    // An empty m_failedAt equals no place, so a first failure never counts as stuck. The next one
    // does if move and fraction are the same, and the flag then stays set.
    m_isStuck = m_isStuck || m_failedAt == place;
    m_failedAt = place;

    const misc::vxstring text = error.GetMessageWithHistory();
    // If the list hasn't grown, the report already had this error, and the user needn't confirm it
    // again.
    const std::size_t count = m_report->GetWarningsList().size();
    m_report->AddWarning({error.GetErrorCode(), text});
    if (m_report->GetWarningsList().size() != count)
        rovan::Messages::MsgBox(text, u"", Exclamation);
}

void vxRovanReportCreatorNotificationHandler::OnChangedSimulationState(vxRovanSimulationStatus& status)
{
    // Only the first start counts, so the running time includes later pauses.
    if (status == vxRovanSimulationStatus::Running && !m_start)
        m_start = Clock::now();
}

void vxRovanReportCreatorNotificationHandler::OnRender()
{
    if (m_core.status == vxRovanSimulationStatus::Running)
        ++m_renderCount;
}

void vxRovanReportCreatorNotificationHandler::OnChangedToolPathPosition()
{
    constexpr std::chrono::milliseconds MeasurementInterval(10);
    // Before it runs there is nothing to stop.
    if (m_progress != nullptr)
    {
        // The position at which the run is aborted is neither counted nor searched for left-out
        // moves.
        if (m_core.status == vxRovanSimulationStatus::Running && m_progress->IsAborted())
        {
            m_core.facade.StopSimulation(false);
            return;
        }
        m_progress->SetPos(m_core.GetCurrentNciNr());
    }
    // This must follow the calls to the progress, whose handler may have changed the programme.
    // The operation index would then point into the wrong counters.
    if (m_core.programme != m_programme)
        return;
    const Place place = GetPlace();
    if (place.move != nullptr && m_lastPlace != place)
    {
        // Positions are counted, not moves: a move heard at the fractions 0.5 and 1 adds two.
        ++m_positionCounts.at(m_core.position.operation->index);
        NoteLeftOut(place);
    }
    m_lastPlace = place;
    constexpr unsigned int PositionsBetweenLooks = 16; // even the clock takes its time
    // The clock is read at the announcements 16, 32, 48 and so on, and memory is measured when
    // over 10 ms have passed since the last time.
    if (++m_announcementCount % PositionsBetweenLooks == 0 && Clock::now() - m_lastMeasurement > MeasurementInterval)
        MeasureMemory();
}

void vxRovanReportCreatorNotificationHandler::OnBeginRestart()
{
    // What was left out before the restart can still be simulated now. The position counts and the
    // events go on.
    m_reached = 1;
    m_leftOut.clear();
}

/// Nobody may take for clean what wasn't looked at: moves that a host jumps over, those that fail, and those that it
/// has simulated without looking for collisions or without cutting the stocks. Going back there later tells nothing of
/// the stocks, which are cut by then.
void vxRovanReportCreatorNotificationHandler::NoteLeftOut(const Place& place)
{
    // Ranges that touch are joined: after 5 to 7, the move 8 makes it 5 to 8, whereas 10 begins a
    // new range. This relies on the numbers coming in ascending order, which m_reached ensures.
    const auto note = [this](std::uint32_t first, std::uint32_t last)
    {
        if (m_leftOut.empty() || first > m_leftOut.back().second + 1)
            m_leftOut.emplace_back(first, last);
        else
            m_leftOut.back().second = last;
    };
    const bool isChecked = m_checks.ChecksMoves() || !m_report->IsCollCheckingEnabled(); // else all of it is unchecked
    // This stands before the early return, so that the flag also follows places that had been
    // reached before.
    const bool wasChecked = std::exchange(m_hasChecked, isChecked); // a host may switch them before or after this
    const std::uint32_t number = place.move->GetNciNr();
    if (number <= m_reached)
        return;
    // With m_reached at 4, arriving at move 8 notes 5 to 7, while arriving at 5 has skipped
    // nothing.
    if (number > m_reached + 1)
        note(m_reached + 1, number - 1);
    // Without verifier parameters no cutting is expected, so its absence is no gap.
    const bool isCut = m_report->GetVerifierParams().empty() ||
                       (m_core.verification->IsEnabled() && !m_core.verification->HasFailedStock());
    if (!isChecked || !wasChecked || !isCut)
        note(number, number);
    // An unfinished move doesn't count as reached. Halfway through move 8 this stays at 7, so a
    // jump from there to 10 notes 8 and 9.
    m_reached = place.fraction == 1 ? number : number - 1;
}

void vxRovanReportCreatorNotificationHandler::ReportLeftOut()
{
    if (m_leftOut.empty() || m_core.programme != m_programme)
        return;
    const auto print = [this](std::uint32_t number)
    { return misc::ToString(m_programme->operations->GetMoveByNciNumber(number).move->GetBlockNr()); };
    misc::vxstring moves;
    // The user reads block numbers. If the moves 5, 7 and 10 have the blocks 50, 70 and 100, the
    // ranges 5 to 7 and 10 to 10 give " 50 to 70, 100".
    for (const auto& [first, last] : m_leftOut)
        moves += (moves.empty() ? u" " : u", ") + print(first) + (first != last ? u" to " + print(last) : u"");
    m_report->AddWarning(
        {0,
         u"Not all collisions were looked for in these moves, which were jumped over, failed, were made with "
         u"checks switched off, or cut no stock:" +
             moves});
}

void vxRovanReportCreatorNotificationHandler::MeasureMemory()
{
    m_peakMemory = std::max(m_peakMemory, platform::GetResidentSize());
    m_lastMeasurement = Clock::now();
}

void vxRovanReportCreatorNotificationHandler::OnLastSimulationStepCompleted()
{
    // The running time and the render count are written here and not in Finish, so a run that ends
    // early leaves them as the report had them.
    if (m_start)
        m_report->SetRunningTime(std::chrono::duration<float>(Clock::now() - *m_start).count());
    m_report->SetRenderCallCount(m_renderCount);
    Finish();
    Leave();
}

void vxRovanReportCreatorNotificationHandler::Finish()
{
    constexpr double Megabyte = 1e6;
    ReportLeftOut();
    MeasureMemory();
    m_report->SetPeakWorkingSetSize(static_cast<float>(static_cast<double>(m_peakMemory) / Megabyte));
    // The report numbers operations from 1, the counters start at 0: operation 1 takes the first
    // counter.
    for (auto& [number, operation] : m_report->GetOperations())
        operation.no_simulated_moves = m_positionCounts.at(number - 1);
    m_report->SetNumberOfSimulatedMoves(std::reduce(m_positionCounts.begin(), m_positionCounts.end()));
    rovan::report::CopyTimings(m_core.timings, *m_report);
}

void vxRovanReportCreatorNotificationHandler::Leave()
{
    m_core.dispatcher.RemoveHandler(misc::Borrow<vxRovanPluginNotificationHandler>(this));
}
