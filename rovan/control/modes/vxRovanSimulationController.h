#pragma once

#include <rovan/control/SteppedSimulation.h>
#include <rovan/control/measures/partialmoves.h>

#include <chrono>
#include <functional>
#include <memory>
#include <optional>

/// Where a long step leads.
struct StepTarget
{
    std::uint32_t nciNr = 0;
    double completion = 1;        ///< less than 1 for a place within the move
    bool isInterruptible = false; ///< it ends early when the user waits
    bool checksOnTheWay = true;   ///< for collisions, where the host wants that between the ends of moves
};

/// Takes the simulation through its programme: tick by tick while it runs, and as the host steps. How far a tick goes
/// is up to the mode.
///
/// Where the simulation stands lies in its SimulationPosition, so one controller can take over from another anywhere.
/// A std::shared_ptr owns it: a handler may replace the controller that has called it.
class vxRovanSimulationController : public std::enable_shared_from_this<vxRovanSimulationController>
{
public:
    using MovePlace = opCollection::MovePlace;

    /// @param simulation must live longer
    explicit vxRovanSimulationController(SteppedSimulation& simulation);
    vxRovanSimulationController(const vxRovanSimulationController&) = delete;
    vxRovanSimulationController& operator=(const vxRovanSimulationController&) = delete;
    virtual ~vxRovanSimulationController();

    // Running. Each change is told to the handlers. Hosts go through the facade, which knows what is allowed.

    void Run();
    /// For those who call Tick themselves, until the simulation runs no more.
    void RunWithoutTimer();
    void Pause();
    /// @param rewinds goes back to the first move
    void Stop(bool rewinds);
    /// Ends a long step that is under way, but nothing else.
    void RequestPause() noexcept { ++m_interruptions; }

    /// Goes on a little, if the simulation runs. The handlers are told of errors, and the simulation goes on running.
    void Tick();

    /// Called after the last move of the programme.
    void SetEndListener(std::function<void()> listener) { m_endListener = std::move(listener); }

    [[nodiscard]] short GetSimulationSpeed() const noexcept { return m_speed; }
    /// 0 is the ordinary speed; how much a step more or less changes is up to the mode.
    void SetSimulationSpeed(short speed);
    /// Runs as fast as the one whose place it takes, of which nobody has to be told.
    void TakeSpeed(const vxRovanSimulationController& former) noexcept { m_speed = former.m_speed; }

    // Stepping. They do nothing where there is no further move. Whoever calls them holds a share of the controller.

    /// Only the way to the last of these moves is looked at; those before are jumped over.
    void GoNStepsForward(int count, bool skipsSubMoves, bool checksOnTheWay);
    void GoNStepsBack(int count, bool skipsSubMoves);

    /// At the last operation it goes to the end of that one.
    /// @returns whether another operation is current
    bool GoToNextOperation(bool skipsSubMoves);
    /// At the first operation it goes to the start of that one.
    bool GoToPrevOperation();

    /// Carries out all moves up to the target. When it lies within a move, the last part is left to the caller.
    /// @returns false when interrupted on the way
    bool LongStep(const StepTarget& target);

    /// Carries out a part of the move that comes next, or a further part of the current one.
    /// @throws exceptions::vxRovanException MisplacedTemporaryMove for a part of another move
    void ApplyPartialMove(const PartialMove& move);

    // The position as the mode measures it. A mode raises an error for what it doesn't measure.

    /// Whether the mode stops on the way from one move to the next.
    [[nodiscard]] virtual bool IsPositionInsideMoves() const noexcept = 0;
    /// The position in seconds from the start of the programme.
    [[nodiscard]] virtual double GetTimePosition() const;
    virtual void SetCurrentMoveUsingTimeBasedModePosition(double time);
    /// The position in the machine's unit of length.
    [[nodiscard]] virtual double GetLengthPosition() const;
    virtual void SetCurrentMoveUsingLengthBasedModePosition(double length);

    /// Forgets where the mode was going.
    virtual void Reset() {}

protected:
    /// One tick of a running simulation.
    /// @param isPictureHeld nobody sees the moves on the way
    virtual void Advance(bool isPictureHeld) = 0;

    /// How far a tick goes at this speed, compared with speed 0.
    [[nodiscard]] virtual double GetStepFactor(short speed) const = 0;
    /// The period between two ticks in milliseconds.
    [[nodiscard]] virtual std::uint32_t GetTickPeriod(short /*speed*/) const { return 0; }

    /// How long a run goes on after a slow picture before the next one comes, as a multiple of what that took. So a run
    /// takes half as long again with pictures as without them.
    [[nodiscard]] virtual double GetPauseOfPictures() const { return 2; }

    virtual void OnRun() {}
    virtual void OnOperationChanged() {}

    /// The same as ApplyPartialMove where collisions are looked for on the way, too: this place is only to be seen.
    void ShowPartialMove(const PartialMove& move);

    /// Whether a long step goes on after a move, as far as the mode is concerned.
    [[nodiscard]] virtual bool CanContinue() const { return true; }

    [[nodiscard]] SteppedSimulation& GetSimulation() const noexcept { return m_simulation; }
    [[nodiscard]] bool IsRunning() const { return m_simulation.GetStatus() == vxRovanSimulationStatus::Running; }

private:
    using Clock = StepMeasures::Clock;
    using Programme = opCollection::vxRovanOperationListImpl;
    struct Walk;

    void SetStatus(vxRovanSimulationStatus status);
    void DoTick();
    void GoOn(bool isPictureHeld);
    void FinishMove();
    [[nodiscard]] bool IsFrameDue() const;
    void CutAfterStep();
    void DrawFrame();
    void FinishProgramme();
    [[nodiscard]] bool StopsAtStart();

    bool WalkTo(const StepTarget& target);
    [[nodiscard]] bool IsInterrupted(const Walk& walk) const;
    [[nodiscard]] bool MustEnd(const StepTarget& target, const Walk& walk, std::uint32_t inputKinds);
    bool CheckOnTheWay(const StepTarget& target, const Walk& walk);
    void StepToNextMove(const Programme& programme);
    void GoToNextMove(const Programme& programme);

    void GoTo(const PartialMove& move, void (SteppedSimulation::*apply)(const SteppedSimulation::Move&));
    [[nodiscard]] bool JumpBefore(const Programme& programme, const MovePlace& target, bool skipsSubMoves);
    void ChangeCurrentOperation(SteppedSimulation::Operation& operation, bool skipsSubMoves);
    void JumpUnchecked(const MovePlace& place);
    void JumpAndTell(const MovePlace& place);
    void FlushPicture();

    SteppedSimulation& m_simulation;
    std::function<void()> m_endListener;
    short m_speed = 0;
    bool m_endsLongStep = false;            ///< the speed has changed since the last picture
    std::uint32_t m_interruptions = 0;      ///< a long step ends when there is another one
    bool m_hasFailed = false;               ///< the last step of a run
    std::optional<double> m_retriedAt;      ///< where the step after a failure has failed, too; see CountMoves
    std::weak_ptr<const Programme> m_ended; ///< while nobody has seen the simulation stand still since
    Clock::duration m_frameInterval{};      ///< at least, between two pictures
    Clock::time_point m_nextFrame;
    Clock::time_point m_earliestFrame; ///< or there would be more of them than the host wants
    Clock::time_point m_lastLookForInput;
};
