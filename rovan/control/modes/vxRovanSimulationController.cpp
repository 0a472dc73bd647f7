/*
 * Moves the simulation through its programme, both for the ticks of a run and for single steps of
 * the host. Tick catches what DoTick throws; DoTick goes through GoOn to the Advance of the mode,
 * which can call LongStep, and WalkTo then makes one move after another until the target, a halt
 * or the end. They all work on the one SimulationPosition. Handlers called on the way may change
 * the position, the status, the programme or even the controller, so entry points such as Run and
 * Tick hold a share of it, and position and status are looked at again after such calls.
 */
#include <rovan/control/modes/vxRovanSimulationController.h>

#include <rovan/control/modes/checksontheway.h>
#include <rovan/control/modes/places.h>
#include <rovan/control/vxRovanAutomaticRenderingGuard.h>
#include <rovan/control/vxRovanFacadeLink.h>
#include <rovan/errors/vxRovanException.h>
#include <rovan/messages/applicationlog.h>
#include <rovan/messages/vxRovanUtilsForAutomation.h>
#include <rovan/notify/NotificationLevel.h>

#include <misc/messages/codes.h>

#include <platform/InputSource.h>

#include <utility>

namespace
{

using namespace std::chrono_literals;
using opCollection::vxRovanCoreMove;
using opCollection::vxRovanCoreOperation;

/// After which a long step gives way to the user.
constexpr auto LongStepLimit = 995ms;

/// Looking for input costs more than most moves.
constexpr auto InputInterval = 1ms;

/// The mouse may move over the picture without slowing the simulation down.
constexpr std::uint32_t InterruptingInput =
    platform::InputKeysAndButtons | platform::InputPainting | platform::InputTimers;

std::chrono::steady_clock::duration GetFrameInterval(int maxFrameRate)
{
    // An interval of 0 makes a picture due at every tick. A rate of 25 gives 994000 / 25 = 39760
    // microseconds, while rates from 1 to 9 share the fixed value.
    if (maxFrameRate <= 0)
        return {};
    return maxFrameRate > 9 ? std::chrono::microseconds(994'000 / maxFrameRate) : 16'600us;
}

bool IsAutomated()
{
    return vxRovanUtilsForAutomation::IsAutomationEnabled();
}

} // namespace

/// A long step on its way.
struct vxRovanSimulationController::Walk
{
    // The status and the count of interruptions are noted at the outset, so that IsInterrupted can
    // tell by comparison whether anything has halted the walk since.
    explicit Walk(const vxRovanSimulationController& controller)
        : programme(controller.m_simulation.GetProgramme()),
          wasRunning(controller.IsRunning()),
          interruptions(controller.m_interruptions)
    {
    }

    std::shared_ptr<const Programme> programme; ///< which stays, also when a handler unloads it
    bool wasRunning;
    std::uint32_t interruptions;
    mutable std::optional<Clock::time_point> start; ///< when somebody first looks at the clock: most steps are short
};

// The first picture is due one interval from now. This relies on the class declaring
// m_frameInterval before m_nextFrame, as members are initialised in that order.
vxRovanSimulationController::vxRovanSimulationController(SteppedSimulation& simulation)
    : m_simulation(simulation),
      m_frameInterval(GetFrameInterval(simulation.GetMaxFrameRate())),
      m_nextFrame(simulation.GetMeasures().GetTime() + m_frameInterval)
{
}

vxRovanSimulationController::~vxRovanSimulationController() = default;

void vxRovanSimulationController::SetStatus(vxRovanSimulationStatus status)
{
    // The status is stored before the handlers are told, so a handler that asks for it gets the
    // new one.
    m_simulation.GetStatus() = status;
    m_simulation.GetNotificationDispatcher().NotifyChangedSimulationState(m_simulation.GetStatus());
}

void vxRovanSimulationController::Run()
{
    // A handler may drop the last other share of this controller, and this one keeps it alive
    // until the method returns. Without an owning shared_ptr, lock gives null and the method still
    // works.
    const auto self = weak_from_this().lock();
    RunWithoutTimer();
    if (!IsRunning()) // a handler may have stopped it
        return;
    m_simulation.GetMeasures().SetStepTimerPeriod(GetTickPeriod(m_speed)); // the mode may be another one
    m_simulation.GetMeasures().SetTicking(true);
}

void vxRovanSimulationController::RunWithoutTimer()
{
    const auto self = weak_from_this().lock();
    m_endsLongStep = false;
    m_hasFailed = false;
    // A failure of an earlier run must not count here, or GoOn would begin with its fallback or
    // even stop the new run at once.
    m_retriedAt.reset();
    // After a pause the mode goes on to where it was heading; from any other status it starts
    // afresh.
    if (m_simulation.GetStatus() != vxRovanSimulationStatus::Paused)
        Reset();
    if (IsCheckingOnTheWay(m_simulation)) // the lengths are measured now, not in the middle of the run
        static_cast<void>(m_simulation.GetMeasures().GetSimulationMovesCache());
    OnRun();
    SetStatus(vxRovanSimulationStatus::Running);
}

void vxRovanSimulationController::Pause()
{
    const auto self = weak_from_this().lock();
    m_simulation.GetMeasures().SetTicking(false);
    // The count rises before the handlers are told. So a walk further up the call stack ends even
    // when a handler starts the simulation again at once and the status looks unchanged.
    ++m_interruptions;
    SetStatus(vxRovanSimulationStatus::Paused);
    m_simulation.FlushGraphUpdates();
}

void vxRovanSimulationController::Stop(bool rewinds)
{
    const auto self = weak_from_this().lock();
    m_simulation.GetMeasures().SetTicking(false);
    ++m_interruptions;
    SetStatus(vxRovanSimulationStatus::Stopped);
    // The programme is asked for only after the handlers have heard of the stop, so the rewind
    // takes place in the one that is loaded by then. An empty one has no first move to go to.
    if (const auto programme = m_simulation.GetProgramme(); rewinds && !programme->Empty())
        m_simulation.GetWalk().SetCurrentMove(programme->GetMoveByNciNumber(1));
    m_simulation.FlushGraphUpdates();
}

void vxRovanSimulationController::SetSimulationSpeed(short speed)
{
    const auto self = weak_from_this().lock();
    m_speed = speed;
    // Until DoTick clears this with the next picture, interruptible walks return before their next
    // move, except when automated.
    m_endsLongStep = true;
    Reset(); // else it would still rush to where the old speed was to lead
    m_simulation.GetMeasures().SetStepTimerPeriod(GetTickPeriod(speed));
    m_simulation.GetNotificationDispatcher().NotifyChangedSimulationSpeed(speed);
}

void vxRovanSimulationController::Tick()
{
    // Unlike weak_from_this().lock(), this throws std::bad_weak_ptr when no shared_ptr owns the
    // controller, and it does so outside the try block.
    const auto self = shared_from_this();
    const auto tell = [&](const misc::vxException& error)
    {
        try
        {
            // A handler may throw while it hears of the error, and that mustn't leave Tick. The
            // message of a misc::vxException is logged; for anything else the log gets the first
            // error instead.
            m_simulation.GetNotificationDispatcher().NotifySimulationError(error);
        }
        catch (const misc::vxException& another)
        {
            rovan::WriteToLog(another.GetMessageWithHistory());
        }
        catch (...)
        {
            rovan::WriteToLog(error.GetMessageWithHistory());
        }
    };
    try
    {
        DoTick();
    }
    catch (const misc::vxException& error)
    {
        tell(error);
    }
    catch (const std::bad_alloc&)
    {
        tell(exceptions::vxRovanException(codes::OutOfMemory, u"Not enough memory exception!"));
    }
    catch (const std::exception&)
    {
        tell(exceptions::vxRovanException(codes::UnknownStandardException, u"Unknown std::exception has occurred!"));
    }
    catch (...)
    {
        tell(exceptions::vxRovanException(
            codes::SimulationFailedForUnknownReason,
            u"Unknown Exception occurred during the simulation run! Simulation will be stopped."));
    }
}

void vxRovanSimulationController::DoTick()
{
    const bool wasRunning = IsRunning();
    if (wasRunning)
    {
        // A run can stand at the last move already, for instance when the host has stepped there.
        // The Advance of the move-based mode finds nothing ahead then and returns, so without this
        // the run could tick on without an end.
        if (!IsPositionInsideMoves() && IsAtEnd(*m_simulation.GetProgramme(), m_simulation.GetPosition()))
            FinishProgramme();
        if (StopsAtStart())
            return;
    }
    // The status is asked for again, because FinishProgramme may just have stopped the run.
    if (IsRunning())
    {
        const bool isPictureHeld = m_simulation.IsPictureHeld();
        const vxRovanAutomaticRenderingGuard changesWait(m_simulation, true);
        GoOn(isPictureHeld);
    }
    const bool halts = wasRunning && !IsRunning(); // so no other tick follows, and this is what stays to be seen
    if (halts || IsFrameDue())
    {
        m_endsLongStep = false;
        DrawFrame();
    }
    if (m_simulation.GetStatus() == vxRovanSimulationStatus::Stopped)
        m_ended.reset();
}

/// The parts of a move may all fail alike. So after a failure the rest of it is done at once, and a run that can't even
/// do that has come to its end.
void vxRovanSimulationController::GoOn(bool isPictureHeld)
{
    const double place = CountMoves(m_simulation.GetPosition());
    if (std::exchange(m_retriedAt, std::nullopt) == place)
    {
        m_hasFailed = false;
        m_simulation.GetFacadeLink().StopSimulation(false);
        return;
    }
    // Both members are set before a step and cleared after it, so an exception leaves them set for
    // the next tick. Say Advance throws at 7.5 moves: the next tick calls FinishMove instead, and
    // if that throws too with the place still at 7.5, the tick after it stops the simulation.
    if (std::exchange(m_hasFailed, true))
    {
        m_retriedAt = place;
        FinishMove();
    }
    else
        Advance(isPictureHeld);
    m_hasFailed = false;
    m_retriedAt.reset();
}

void vxRovanSimulationController::FinishMove()
{
    const SimulationPosition& position = m_simulation.GetPosition();
    // At move 7 with a completion of 0.4 the target is 7, so only its rest is carried out; with a
    // completion of 1 the target is 8.
    if (IsStandingIn(*m_simulation.GetProgramme(), position))
        LongStep({.nciNr = position.move->GetNciNr() + (position.completion == 1 ? 1 : 0)});
}

bool vxRovanSimulationController::IsFrameDue() const
{
    return m_frameInterval <= 0s || m_simulation.GetMeasures().IsPast(m_nextFrame);
}

void vxRovanSimulationController::DrawFrame()
{
    const Clock::time_point start = m_simulation.GetMeasures().GetTime();
    m_nextFrame = start + m_frameInterval; // also when it fails
    if (IsRunning())
        m_simulation.ShowRun();
    else
        m_simulation.FlushGraphUpdates();
    const Clock::time_point end = m_simulation.GetMeasures().GetTime();
    // With the default factor of 2, a picture drawn from 110 ms to 140 ms puts off the next one by
    // 60 ms, to 200 ms.
    const std::chrono::duration<double> pause = GetPauseOfPictures() * (end - start);
    const Clock::time_point next = end + std::chrono::duration_cast<Clock::duration>(pause);
    // A picture that came a little late doesn't delay those after it.
    const bool wasLate = start > m_earliestFrame && start < m_earliestFrame + m_frameInterval / 2;
    // Take an interval of 40 ms and an earliest time of 100 ms. A start at 110 counts as a little
    // late and leads to 140, which keeps the rhythm; a start at 125 is too late for that and leads
    // to 165.
    m_earliestFrame = (wasLate ? m_earliestFrame : start) + m_frameInterval;
    m_nextFrame = std::max(next, m_earliestFrame);
}

void vxRovanSimulationController::FinishProgramme()
{
    const auto programme = m_simulation.GetProgramme();
    if (IsAutomated())
        m_simulation.StoreSimulatedCuts();
    // StopsAtStart compares this later with the current programme. As a weak_ptr it doesn't keep a
    // programme alive that has been unloaded in the meantime.
    m_ended = programme;
    std::exception_ptr failure;
    try
    {
        m_simulation.GetNotificationDispatcher().NotifyLastSimulationStepCompleted();
    }
    catch (...)
    {
        failure = std::current_exception(); // the run ends all the same, or it would do so again and again
    }

    // The handlers may have stopped the simulation themselves or gone elsewhere in the programme,
    // so status and position are both looked at after they have been called.
    const bool isStopped = m_simulation.GetStatus() == vxRovanSimulationStatus::Stopped;
    if (!isStopped && !m_simulation.IsInManualMode() && IsAtEnd(*programme, m_simulation.GetPosition()))
        m_simulation.GetFacadeLink().StopSimulation(false);
    if (const auto listener = m_endListener) // it may replace itself
        listener();
    // Only now, with the stop made and the listener called, does the failure of a handler go up to
    // the caller.
    if (failure)
        std::rethrow_exception(failure);
}

/// After an end that the host has stepped to, a run from the start makes the stop that the first move asks for.
bool vxRovanSimulationController::StopsAtStart()
{
    const SimulationPosition& position = m_simulation.GetPosition();
    // The stop mark of move 1 counts only while m_ended still names the current programme. DoTick
    // clears it at the end of a tick that finds the simulation stopped, and an unloaded programme
    // yields null here.
    if (!IsStandingIn(*m_simulation.GetProgramme(), position) || position.move->GetNciNr() != 1 ||
        (position.move->GetAdditionalInfo() & vxRovanCoreMove::StopMark) == 0 ||
        m_ended.lock() != m_simulation.GetProgramme())
        return false;
    // It is cleared before the stop, so a run that goes on from here passes the first move instead
    // of halting at it again.
    m_ended.reset();
    m_simulation.GetWalk().HandleProgramStop();
    return true;
}

/// Nobody sees the stocks of a run before the next picture, and many cuts at a time take much less than one by one.
void vxRovanSimulationController::CutAfterStep()
{
    if (!IsRunning())
        m_simulation.FlushVerificationAfterStep();
}

bool vxRovanSimulationController::LongStep(const StepTarget& target)
{
    const bool isThere = WalkTo(target);
    // This is also done after an interrupted walk, but not when WalkTo throws.
    CutAfterStep();
    return isThere;
}

namespace
{

bool HasReached(const SimulationPosition& position, const StepTarget& target)
{
    // The number decides first: at move 5 with a completion of 0.2, a target in move 4 is reached,
    // but one at 0.5 of move 5 is not.
    const std::uint32_t number = position.move->GetNciNr();
    return number > target.nciNr || (number == target.nciNr && position.completion >= target.completion);
}

/// Whether no whole move is left before the target.
bool HasOnlyPartLeft(const SimulationPosition& position, const StepTarget& target)
{
    // For a target at 0.5 of move 8 this holds at the end of move 7 and within move 8. At 0.6 of
    // move 7 it doesn't, as the rest of that move still has to be carried out first.
    const std::uint32_t number = position.move->GetNciNr();
    return target.completion != 1 &&
           (number == target.nciNr || (number + 1 == target.nciNr && position.completion == 1));
}

} // namespace

bool vxRovanSimulationController::WalkTo(const StepTarget& target)
{
    const Walk walk(*this);
    const SimulationPosition& position = m_simulation.GetPosition();
    // Without a current move in this programme there is no way to go, and that counts as having
    // arrived, not as an interruption.
    if (!IsStandingIn(*walk.programme, position))
        return true;
    if (HasReached(position, target))
    {
        // The loop below finishes the programme only after a step. A run that is sent to where it
        // stands, at the very end, makes no step and so is finished here.
        if (IsRunning() && position.move->GetNciNr() == target.nciNr && IsAtEnd(*walk.programme, position))
            FinishProgramme();
        return true;
    }

    while (true)
    {
        if (target.isInterruptible && m_endsLongStep && !IsAutomated())
            return false;
        if (target.checksOnTheWay && IsCheckingOnTheWay(m_simulation) && !CheckOnTheWay(target, walk))
            return false;
        // CheckOnTheWay may have moved the position, by its partial moves or through a handler, so
        // the target is compared again before a whole move is made.
        if (HasReached(position, target) || HasOnlyPartLeft(position, target))
            return true;

        StepToNextMove(*walk.programme);
        // The walk still holds its own programme, but the position may lie in another one now,
        // whose move numbers can't be compared with the target.
        if (!IsStandingIn(*walk.programme, position))
            return false;
        // This also ends a walk to a number beyond the last move, such as FinishMove asks for at
        // the end of the programme, where GoToNextMove makes no step at all.
        if (IsAtEnd(*walk.programme, position))
        {
            if (m_simulation.GetStatus() != vxRovanSimulationStatus::Stopped)
                FinishProgramme();
            return true;
        }
        if (HasReached(position, target))
            return true;
        const bool isNearlyThere = HasOnlyPartLeft(position, target); // so nobody has to look at the clock
        // The mode has a say only in interruptible walks. The length-based one, for example, lets
        // them end at the last move of an operation.
        if ((isNearlyThere ? IsInterrupted(walk) : MustEnd(target, walk, InterruptingInput)) ||
            (target.isInterruptible && !IsAutomated() && !CanContinue()))
            return false;
    }
}

bool vxRovanSimulationController::IsInterrupted(const Walk& walk) const
{
    // The count belongs to this controller, but the status to the simulation. So a halt made
    // through another controller is noticed too, though only by walks that began during a run.
    return m_interruptions != walk.interruptions || (walk.wasRunning && !IsRunning());
}

/// Long steps end when somebody wants the simulation to halt, and give way to the user.
bool vxRovanSimulationController::MustEnd(const StepTarget& target, const Walk& walk, std::uint32_t inputKinds)
{
    if (IsInterrupted(walk))
        return true;
    if (IsAutomated())
        return false;
    const Clock::time_point now = m_simulation.GetMeasures().GetTime();
    if (!walk.start)
        walk.start = now;
    // The time counts from the first call for this walk, not from its start. The limit holds
    // during a run, also for walks that aren't interruptible; a step made while nothing runs has
    // no such limit.
    if (IsRunning() && now - *walk.start > LongStepLimit)
        return true;
    // The time of the last look is kept across walks, so many short ones in a row don't each ask
    // for input.
    if (!target.isInterruptible || now - m_lastLookForInput < InputInterval)
        return false;
    m_lastLookForInput = now;
    return platform::IsInputWaiting(inputKinds);
}

/// Goes on to where no further check lies before the next move's end, or before the target.
bool vxRovanSimulationController::CheckOnTheWay(const StepTarget& target, const Walk& walk)
{
    while (const PartialMove next = FindNextCheck(m_simulation, *walk.programme, target))
    {
        GoTo(next, &SteppedSimulation::ApplyMove);
        // Waiting timers are left out here, though they count between whole moves in WalkTo. So a
        // timer alone doesn't end a walk in the middle of a move.
        if (!IsStandingIn(*walk.programme, m_simulation.GetPosition()) ||
            MustEnd(target, walk, InterruptingInput & ~std::uint32_t(platform::InputTimers)))
            return false;
        if (HasReached(m_simulation.GetPosition(), target)) // a handler has gone there
            return true;
    }
    return true;
}

void vxRovanSimulationController::StepToNextMove(const Programme& programme)
{
    constexpr auto Text = u"Error(s) occurred during the simulation run! Simulation will be stopped.";
    try
    {
        GoToNextMove(programme);
    }
    catch (const misc::vxException& error)
    {
        // When nothing runs, the exception goes up unchanged to whoever asked for the step. During
        // a run it is wrapped in one that says so, with the first error passed along where its
        // type is known.
        if (!IsRunning())
            throw;
        throw exceptions::vxRovanException(codes::SimulationFailed, Text, &error);
    }
    catch (...)
    {
        if (!IsRunning())
            throw;
        throw exceptions::vxRovanException(codes::SimulationFailed, Text);
    }
}

void vxRovanSimulationController::GoToNextMove(const Programme& programme)
{
    SimulationPosition& position = m_simulation.GetPosition();
    // While the current move is done only in part, next stays at it, so the step applies that same
    // move and doesn't skip its rest.
    MovePlace next = position;
    if (position.completion == 1 && !programme.StepMove(next, opCollection::Direction::Forward))
        return;
    if (next.operation != position.operation) // which then stands at its first move
    {
        m_simulation.GetWalk().SetCurrentOperation(*next.operation, false);
        OnOperationChanged();
    }
    else
    {
        m_simulation.GetWalk().RequireEquipment(); // or a run would fail at each move of the operation
        position.move = next.move;
        m_simulation.ApplyMove(*next.move);
        m_simulation.GetWalk().OnCurrentMoveChanged();
    }
}

void vxRovanSimulationController::ApplyPartialMove(const PartialMove& move)
{
    GoTo(move, &SteppedSimulation::ApplyMove);
    CutAfterStep();
}

void vxRovanSimulationController::ShowPartialMove(const PartialMove& move)
{
    const NotificationLevel level(m_simulation.GetNotificationDispatcher(),
                                  NotificationLevel::Audience::AllButVerification);
    GoTo(move, &SteppedSimulation::ApplyMoveUnchecked);
}

void vxRovanSimulationController::GoTo(const PartialMove& move,
                                       void (SteppedSimulation::*apply)(const vxRovanCoreMove&))
{
    const Programme& programme = *m_simulation.GetProgramme();
    SimulationPosition& position = m_simulation.GetPosition();
    MovePlace place = position;
    // A part may belong to the current move or, once that is complete, to the one after it. At the
    // end of move 7, parts of 7 and 8 are accepted and one of 9 is refused; at 0.4 of move 7, only
    // parts of 7 are.
    if (position.completion == 1 && IsStandingIn(programme, position) && position.move->GetNciNr() != move->GetNciNr())
        programme.StepMove(place, opCollection::Direction::Forward);
    // A part of a move that begins another operation is refused as well, because GoTo itself
    // doesn't change the operation.
    if (place.move.IsEnd() || place.move->GetNciNr() != move->GetNciNr() || place.operation != position.operation)
        throw exceptions::vxRovanException(
            codes::MisplacedTemporaryMove,
            u"Temporary complex move not being applied immediately after some real move");

    m_simulation.GetWalk().RequireEquipment(); // or the position would go on without the machine

    // The destructor clears partialMove also when the move or a handler throws, so the position
    // doesn't go on pointing to a part that is over.
    struct Shown
    {
        ~Shown() { position.partialMove = {}; }
        SimulationPosition& position;
    };
    position.move = place.move;
    position.completion = move->GetCompletionFactor();
    position.partialMove = move;
    const Shown shown{position};
    (m_simulation.*apply)(*move);
    m_simulation.GetWalk().OnCurrentMoveChanged();
}

void vxRovanSimulationController::GoNStepsForward(int count, bool skipsSubMoves, bool checksOnTheWay)
{
    const auto self = weak_from_this().lock();
    const auto programme = m_simulation.GetProgramme();
    const SimulationPosition& position = m_simulation.GetPosition();
    if (count <= 0 || !IsStandingIn(*programme, position))
        return;
    const std::optional<MovePlace> target = FindPlaceAhead(*programme, position, count, skipsSubMoves);
    if (!target)
        return;
    // With a count of 5 from move 10 within one operation, the target is 15: JumpBefore goes
    // straight to 14, and LongStep then carries out 15 alone.
    if (count > 1 && !JumpBefore(*programme, *target, skipsSubMoves))
        return;
    LongStep({.nciNr = target->move->GetNciNr(), .checksOnTheWay = checksOnTheWay});
}

/// Stands at the move before, without having looked at anything on the way. Where the target begins another operation,
/// this leads to the target itself.
/// @returns whether there is still a step to make
bool vxRovanSimulationController::JumpBefore(const Programme& programme, const MovePlace& target, bool skipsSubMoves)
{
    const std::optional<MovePlace> before = FindPlaceAhead(programme, target, -1, skipsSubMoves);
    const SimulationPosition& position = m_simulation.GetPosition();
    // The position is already at the move before the target or past it, so nothing has to be
    // jumped over.
    if (!before || before->move->GetNciNr() <= position.move->GetNciNr())
        return true;
    ChangeCurrentOperation(*target.operation, skipsSubMoves);
    if (!IsStandingIn(programme, position) || position.operation != target.operation)
        return false; // a handler has gone elsewhere
    if (before->operation == target.operation)
        JumpUnchecked(*before);
    else if (position.move == target.move)
    {
        // The change of operation has already put the position at the target, so a LongStep could
        // find it reached and apply nothing. The move is therefore applied and told of here, and
        // the caller is kept from stepping.
        m_simulation.ApplyMove(*target.move);
        m_simulation.GetWalk().OnCurrentMoveChanged();
        return false;
    }
    return true;
}

void vxRovanSimulationController::GoNStepsBack(int count, bool skipsSubMoves)
{
    const auto self = weak_from_this().lock();
    const auto programme = m_simulation.GetProgramme();
    const SimulationPosition& position = m_simulation.GetPosition();
    if (count <= 0 || !IsStandingIn(*programme, position))
        return;
    // Going back beyond the start ends at the first move. When the position is there already,
    // nothing is found, and the current place is set anew.
    m_simulation.GetWalk().SetCurrentMove(
        FindPlaceAhead(*programme, position, -std::int64_t(count), skipsSubMoves).value_or(position));
    FlushPicture();
}

bool vxRovanSimulationController::GoToNextOperation(bool skipsSubMoves)
{
    const auto self = weak_from_this().lock();
    const auto programme = m_simulation.GetProgramme();
    const SimulationPosition& position = m_simulation.GetPosition();
    if (!IsStandingIn(*programme, position))
        return false;
    if (vxRovanCoreOperation* const next = programme->GetOperationAt(position.operation->index + 1))
    {
        ChangeCurrentOperation(*next, skipsSubMoves);
        FlushPicture();
        return true;
    }
    // No operation follows, so the current one is the last, and its end is the last move of the
    // programme.
    JumpAndTell({position.operation, programme->GetLastMove()});
    return false;
}

bool vxRovanSimulationController::GoToPrevOperation()
{
    const auto self = weak_from_this().lock();
    const auto programme = m_simulation.GetProgramme();
    const SimulationPosition& position = m_simulation.GetPosition();
    if (!IsStandingIn(*programme, position))
        return false;
    // Null stands for no operation before this one. The position then goes to the first move of
    // the current one, and the result is false.
    vxRovanCoreOperation* const previous = programme->GetOperationAt(position.operation->index - 1);
    if (previous != nullptr)
        ChangeCurrentOperation(*previous, true);
    else
        JumpAndTell({position.operation, position.operation->moves.begin()});
    FlushPicture();
    return previous != nullptr;
}

void vxRovanSimulationController::ChangeCurrentOperation(vxRovanCoreOperation& operation, bool skipsSubMoves)
{
    // An operation that is already current isn't set again, so a jump within it doesn't lead by
    // way of its first move.
    if (&operation != m_simulation.GetPosition().operation)
        m_simulation.GetWalk().SetCurrentOperation(operation, skipsSubMoves);
}

void vxRovanSimulationController::JumpUnchecked(const MovePlace& place)
{
    // OnCurrentMoveChanged isn't called here, because JumpBefore uses this for a place that the
    // LongStep after it leaves at once.
    m_simulation.GetPosition().move = place.move;
    m_simulation.ApplyMoveUnchecked(*place.move);
}

/// Nobody looks at the way, but at the place. The handlers hear of it also when the machine can't take it.
void vxRovanSimulationController::JumpAndTell(const MovePlace& place)
{
    try
    {
        m_simulation.GetPosition().move = place.move;
        m_simulation.ApplyMove(*place.move);
    }
    catch (const misc::vxException& error)
    {
        // Should this call throw as well, its exception goes up in place of the one below.
        m_simulation.GetWalk().OnCurrentMoveChanged();
        throw exceptions::vxRovanException(codes::CantApplyMove, u"Error applying Move ", &error);
    }
    catch (...)
    {
        m_simulation.GetWalk().OnCurrentMoveChanged();
        throw exceptions::vxRovanException(codes::UnknownExceptionOccurred, u"Unknown Exception occurred! ");
    }
    m_simulation.GetWalk().OnCurrentMoveChanged();
}

void vxRovanSimulationController::FlushPicture()
{
    // During a run DrawFrame decides when the next picture comes, so steps made by handlers don't
    // add pictures of their own.
    if (!IsRunning())
        m_simulation.FlushGraphUpdates();
}

double vxRovanSimulationController::GetTimePosition() const
{
    // Callers have to reckon with a plain misc::vxException from this and the next getter, but
    // with exceptions::vxRovanException from the two setters below.
    throw misc::vxException(0, u"currently not implemented");
}

double vxRovanSimulationController::GetLengthPosition() const
{
    throw misc::vxException(0, u"currently not implemented");
}

void vxRovanSimulationController::SetCurrentMoveUsingTimeBasedModePosition(double /*time*/)
{
    throw exceptions::vxRovanException(0, u"SetCurrentMoveUsingTimeBasedModePosition Method not implemented");
}

void vxRovanSimulationController::SetCurrentMoveUsingLengthBasedModePosition(double /*length*/)
{
    // This is reached only in modes that don't override it; vxRovanLengthBasedMode does, and jumps
    // to the length given.
    throw exceptions::vxRovanException(0, u"SetCurrentMoveUsingLengthBasedModePosition Method not implemented");
}
