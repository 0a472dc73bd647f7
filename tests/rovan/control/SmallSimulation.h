/*
 * Builds tiny programmes from letters and plays them on a simulation without window, timer or
 * equipment, so that tests can drive a real controller tick by tick. LoadProgramme turns the
 * letters into operations, and Load puts the position on the first move. Use makes the controller,
 * which has to exist before RunToEnd. The controller works through the ProgrammeWalk and
 * StepMeasures interfaces, both answered by the simulation itself, and the moves it applies end up
 * in visits. Position, status and programme are shared with the controller, so a handler may
 * change them in the middle of a step.
 */
#pragma once

#include <rovan/control/SteppedSimulation.h>
#include <rovan/control/measures/vxRovanDynamicMoveInfo.h>
#include <rovan/control/measures/vxRovanSimulationMovesCache.h>
#include <rovan/control/modes/vxRovanMoveBasedMode.h>
#include <rovan/control/vxRovanFacadeLink.h>
#include <rovan/kinematics/vxMachineKinematicsProcessor.h>
#include <rovan/notify/vxRovanNotificationDispatcher.h>
#include <rovan/operations/store/vxRovanOperationAxisCache.h>
#include <rovan/settings/vxRovanCollisionDetectionParameters.h>

#include <cmath>
#include <functional>
#include <optional>
#include <ostream>
#include <string>
#include <string_view>

namespace tests
{

/// A place to which the machine was taken.
struct Visit
{
    // Compares completion exactly, so expected parts have to come out of the same arithmetic, such
    // as 2.0 / 6.
    bool operator==(const Visit&) const = default;
    friend std::ostream& operator<<(std::ostream& out, const Visit& visit)
    {
        return out << visit.nciNr << '@' << visit.completion << (visit.isChecked ? "" : " unchecked");
    }

    // With these defaults, {4} stands for move 4 done to its end and checked, while {3, 1, false}
    // is move 3 done but unchecked.
    std::uint32_t nciNr = 0;
    double completion = 1;
    bool isChecked = true;
};

/// Each "m" is a move, "s" a sub-move, "!" a move with a stop, and "|" begins the next operation. The only axis, X,
/// goes on by 1 with each move, unless the moves get other values.
inline std::shared_ptr<opCollection::vxRovanOperationListImpl> LoadProgramme(std::string_view letters)
{
    auto programme = std::make_shared<opCollection::vxRovanOperationListImpl>();
    const auto append = [&]
    {
        opCollection::vxRovanCoreOperation& operation = programme->AppendOperation();
        operation.axisNames = opCollection::AxisNames({misc::MakeAutoPointer<misc::vxstring>(u"X")});
        return &operation;
    };
    opCollection::vxRovanCoreOperation* operation = append();
    float value = 0;
    for (const char letter : letters)
    {
        if (letter == '|')
        {
            operation = append();
            continue;
        }
        opCollection::vxRovanCoreMove move(vxEnrichedPostedMove(1));
        // X isn't set back at a new operation: "mm|m" gives 1, 2 and 3.
        move.SetAxisValue(0, ++value);
        // The first move of an operation takes no time and the others 1 each, so "mmm|mm" lasts 3.
        move.SetTime(operation->moves.empty() ? 0.0F : 1.0F);
        move.SetSubMove(letter == 's');
        operation->moves.push_back(move);
        // The size after push_back is the place of the move in its operation, counted from 1:
        // "mm!m" puts down 3.
        if (letter == '!')
            operation->indexedStopCommands.push_back(static_cast<std::uint32_t>(operation->moves.size()));
    }
    programme->Build();
    return programme;
}

/// As much of a simulation as its controller needs. It goes about the programme as the real one does, and writes down
/// where it has been. The length of a move is what X goes on by.
class SmallSimulation final : public SteppedSimulation,
                              public ProgrammeWalk,
                              public StepMeasures,
                              private vxRovanFacadeLink
{
public:
    using Programme = opCollection::vxRovanOperationListImpl;

    explicit SmallSimulation(std::string_view letters = {})
    {
        if (!letters.empty())
            Load(LoadProgramme(letters));
    }

    void Load(std::shared_ptr<const Programme> loaded)
    {
        // Drops what was measured on the old programme and resets the controller. It clears the
        // position too, which can therefore be set only afterwards.
        Unload();
        programme = std::move(loaded);
        position = {};
        position.operation = programme->GetOperationAt(0);
        position.move = position.operation->moves.begin();
    }

    // Leaves an empty programme and not a null pointer, so that programme can still be asked. The
    // controller is reset last, when it already finds the new state.
    void Unload()
    {
        isTicking = false;
        status = vxRovanSimulationStatus::Stopped;
        programme = std::make_shared<Programme>();
        position = {};
        m_times = {};
        m_lengths = {};
        if (controller)
            controller->Reset();
    }

    // The mode works on this simulation and is owned by controller. The returned reference lasts
    // only as long as somebody holds the mode, which the next Use may end.
    template <class Mode = vxRovanMoveBasedMode>
    Mode& Use()
    {
        auto mode = std::make_shared<Mode>(*this);
        controller = mode;
        return *mode;
    }

    /// Ticks as the timer does.
    /// @returns how many it took until it stopped or paused
    int RunToEnd(int limit = 100'000)
    {
        // The controller switches isTicking through SetTicking. A run that doesn't end is cut off
        // at limit, which is then the count returned.
        controller->Run();
        int count = 0;
        // GetSimulationController returns a shared_ptr by value, which keeps the mode alive during
        // its Tick even if a handler calls Use and replaces it.
        for (; isTicking && count < limit; ++count)
            GetSimulationController()->Tick();
        return count;
    }

    // Leaves visits empty, so that the next call gives only what came later.
    std::vector<Visit> TakeVisits() { return std::exchange(visits, {}); }
    // Gives 0 when there is no move, as after Unload; real numbers begin at 1.
    [[nodiscard]] std::uint32_t GetNciNr() const { return position.move.IsEnd() ? 0 : position.move->GetNciNr(); }

    // SteppedSimulation

    ProgrammeWalk& GetWalk() override { return *this; }
    StepMeasures& GetMeasures() override { return *this; }
    const std::shared_ptr<const Programme>& GetProgramme() const override { return programme; }
    SimulationPosition& GetPosition() override { return position; }
    vxRovanSimulationStatus& GetStatus() override { return status; }
    bool IsInManualMode() const override { return isInManualMode; }

    void ApplyMove(const Move& move) override { Apply(move, true); }
    void ApplyMoveUnchecked(const Move& move) override { Apply(move, false); }

    void RequireEquipment() const override {}
    void OnCurrentMoveChanged() override
    {
        dispatcher.NotifyChangedToolPathPosition();
        // A handler may have changed the position by now, so it is looked at only after the
        // notification, with IsEnd before the move is touched. Parts of a move don't stop the run,
        // nor does the last move of the programme: "mm!m|m!" stops at move 3 but not at 6.
        if (status == vxRovanSimulationStatus::Running && !position.move.IsEnd() && position.completion == 1 &&
            !programme->IsLastMove(position.move) && (position.move->GetAdditionalInfo() & Move::StopMark) != 0)
            HandleProgramStop();
    }

    void SetCurrentOperation(Operation& operation, bool stepsOverLeadingSubMove) override
    {
        // The copy keeps the old programme, and with it the operation, alive while handlers run.
        // Afterwards it shows whether one of them has loaded another.
        const auto kept = programme;
        position.operation = &operation;
        position.move = operation.moves.begin();
        ApplyMove(operation.moves.front());
        dispatcher.NotifyChangedOperation();
        OnCurrentMoveChanged();
        // Goes on to a move that is no sub-move: entering the second operation of "mm|smm" ends at
        // move 4. If a handler has loaded another programme, the step would be made in the wrong
        // one.
        if (kept == programme && stepsOverLeadingSubMove && position.move->IsSubMove())
            controller->GoNStepsForward(1, true, true);
    }

    // Goes to a move before the wanted one without a check and leaves the last step to the
    // controller, so that the way into the move is treated like any other step. The first move of
    // an operation has none before it there and is applied directly.
    void SetCurrentMove(const MovePlace& place) override
    {
        const auto kept = programme;
        if (place.move == place.operation->moves.begin())
        {
            if (place.operation != position.operation)
                SetCurrentOperation(*place.operation, false);
            else
            {
                position.move = place.move;
                ApplyMove(*place.move);
                OnCurrentMoveChanged();
            }
            return;
        }
        if (place.operation != position.operation)
            SetCurrentOperation(*place.operation, false);
        // A handler has loaded another programme, to which place doesn't belong.
        if (kept != programme)
            return;
        position.move = place.move;
        --position.move;
        // Sub-moves before a full move belong to the same step. In "mssm", going to move 4 starts
        // from move 1 and takes one long step over 2 and 3, while going to 3 starts from 2 with a
        // single step.
        const bool goesOverSubMoves = position.move->IsSubMove() && !place.move->IsSubMove();
        // Ends at the first move of the operation even if that is a sub-move, since the iterator
        // must not go back beyond it.
        while (goesOverSubMoves && position.move->IsSubMove() && position.move != place.operation->moves.begin())
            --position.move;
        ApplyMoveUnchecked(*position.move);
        if (goesOverSubMoves)
            controller->LongStep({.nciNr = place.move->GetNciNr()});
        else
            controller->GoNStepsForward(1, false, true);
    }

    void HandleProgramStop() override
    {
        // Pauses first, so that the handlers of the stop find the simulation already paused.
        controller->Pause();
        dispatcher.NotifyProgramStop();
    }
    // Whatever walk does to the position, completion included, is undone afterwards; the visits
    // stay.
    void MakeDetour(const std::function<void()>& walk) override
    {
        const SimulationPosition before = position;
        walk();
        position = before;
    }
    void GoToStart() override { SetCurrentOperation(*programme->GetOperationAt(0), false); }
    void ReturnTo(const SimulationPosition& place) override { position = place; }
    void KeepToolPoint(const MovePlace& /*previous*/, const MovePlace& /*next*/, Move& /*partialMove*/) override {}

    bool ChecksMoves() const override { return checksMoves; }
    const vxRovanCollisionDetectionParameters& GetCollisionDetectionParameters() const override { return parameters; }
    vxRovanCollisionDetectionParameters::InterpolatedCheckingParameters GetStepsOnTheWay() const override
    {
        return parameters.GetInterpolatedCheckingParameters();
    }
    void FlushVerificationAfterStep() override {}
    void StoreSimulatedCuts() override {}

    void SetTicking(bool ticks) override { isTicking = ticks; }
    void SetStepTimerPeriod(std::uint32_t milliseconds) override { period = milliseconds; }

    bool SetAutomaticRendering(bool /*isOn*/, bool /*keepsWaiting*/, bool /*isForced*/) override { return false; }
    bool IsPictureHeld() const override { return isPictureHeld; }
    void FlushGraphUpdates() override {}
    void ShowRun() override
    {
        if (atPicture)
            atPicture();
    }
    int GetMaxFrameRate() const override { return maxFrameRate; }

    // Measured at the first request and kept until Unload, so a test has to change the times of
    // moves before that.
    misc::vxAutoPointer<const vxRovanDynamicMoveInfo> GetTimeInfoPointer() const override
    {
        if (m_times == nullptr)
            m_times = misc::MakeAutoPointer<const vxRovanDynamicMoveInfo>(*programme);
        return m_times;
    }
    // Built once as well, so axis values have to be set before the first call. An empty programme
    // gives null.
    misc::vxAutoPointer<const vxRovanSimulationMovesCache> GetSimulationMovesCache() override
    {
        if (m_lengths == nullptr && !programme->Empty())
            m_lengths = misc::MakeAutoPointer<const vxRovanSimulationMovesCache>(*programme, MeasureX());
        return m_lengths;
    }
    Clock::time_point GetTime() const override { return now ? *now : Clock::now(); }
    // Tells only whether the lengths have been built, and doesn't build them.
    bool HasLengthModeInfo() const override { return m_lengths != nullptr; }

    std::shared_ptr<vxRovanSimulationController> GetSimulationController() override { return controller; }
    rovan::vxMachineKinematicsProcessor& GetKinematicsProcessor() override { return processor; }
    const rovan::vxRovanMachDef& GetMachineDefinition() const override { return *machine; }
    opCollection::vxRovanOperationAxisCache& GetAxisCache() override { return m_axes; }
    vxRovanNotificationDispatcher& GetNotificationDispatcher() override { return dispatcher; }
    vxRovanFacadeLink& GetFacadeLink() override { return *this; }

    std::shared_ptr<const Programme> programme = std::make_shared<Programme>();
    SimulationPosition position;
    vxRovanSimulationStatus status = vxRovanSimulationStatus::Stopped;
    std::shared_ptr<vxRovanSimulationController> controller;
    vxRovanNotificationDispatcher dispatcher;

    bool isTicking = false;
    std::uint32_t period = 0;
    bool isInManualMode = false;
    bool isPictureHeld = false;
    int maxFrameRate = 0;
    bool checksMoves = false;
    std::optional<Clock::time_point> now; ///< else the true time
    std::function<void()> atPicture;      ///< of a run: see ShowRun
    vxRovanCollisionDetectionParameters parameters;
    bool keepsVisits = true;
    std::vector<Visit> visits;
    std::function<void(const Move&)> atMove; ///< may throw

    misc::vxAutoPointer<rovan::vxRovanMachDef> machine =
        misc::MakeAutoPointer<rovan::vxRovanMachDef>(measures::vxUnitsFactory::Metric, false);
    rovan::vxMachineKinematicsProcessor processor{true};

private:
    // Requests that come through the facade link go to the controller of the moment.
    void PauseSimulation() override { controller->Pause(); }
    void RunSimulation(bool /*pausesAtProgramStops*/) override { controller->Run(); }
    void StopSimulation(bool rewinds) override { controller->Stop(rewinds); }

    // Sets the completion but not position.move, which is left to the callers. The visit is noted
    // before atMove is called, so a move that throws there is still on record.
    void Apply(const Move& move, bool isChecked)
    {
        position.completion = move.GetCompletionFactor();
        if (keepsVisits)
            visits.push_back({move.GetNciNr(), move.GetCompletionFactor(), isChecked});
        if (atMove)
            atMove(move);
    }

    [[nodiscard]] PathLengths MeasureX() const
    {
        PathLengths lengths;
        // Move numbers begin at 1, so there is one entry more than there are moves, and entry 0
        // belongs to none.
        lengths.ends.Resize(programme->GetTotalMoveEntryCount() + std::size_t(1));
        lengths.angles.Resize(lengths.ends.size());
        double end = 0;
        for (const auto& operation : programme->GetOperations())
            for (std::size_t index = 0; index < operation->moves.size(); ++index)
            {
                const Move& move = operation->moves[index];
                // The first move of an operation has no length, as the jump from the operation
                // before doesn't count: "mm|mm" ends at 0, 1, 1 and 2.
                if (index > 0)
                    end += std::abs(move.GetAxisValue(0) - operation->moves[index - 1].GetAxisValue(0));
                lengths.ends[move.GetNciNr()] = end;
            }
        return lengths;
    }

    // Mutable because GetTimeInfoPointer is const and fills it on demand.
    mutable misc::vxAutoPointer<const vxRovanDynamicMoveInfo> m_times;
    misc::vxAutoPointer<const vxRovanSimulationMovesCache> m_lengths;
    opCollection::vxRovanOperationAxisCache m_axes;
};

} // namespace tests
