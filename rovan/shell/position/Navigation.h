#pragma once

#include <rovan/control/modes/vxRovanSimulationController.h>
#include <rovan/shell/material/Material.h>
#include <rovan/shell/motion/ToolPoint.h>
#include <rovan/shell/position/Metrics.h>

#include <exception>
#include <functional>

namespace shell
{

/// Goes about the programme: to another operation, to a move, some steps on. Whatever depends on the position follows.
///
/// Handlers hear of each change and may make another one, unload the programme or load the next. After each
/// notification this looks whether the position is still its own, and else leaves the rest alone.
class Navigation final : public ProgrammeWalk
{
public:
    using Operation = Core::Operation;
    using Move = Core::Move;
    using MovePlace = opCollection::MovePlace;

    /// All rooms that a change of position has to do with.
    struct Rooms
    {
        View& view;
        Motion& motion;
        ToolPoint& toolPoint;
        vxRovanShellCollisionControl& collisions;
        Material& material;
        Metrics& metrics;
    };

    Navigation(Core& core, const Rooms& rooms) : m_core(core), m_rooms(rooms) {}

    /// Works also for the current operation.
    /// @throws exceptions::vxRovanException 33 with the number of the operation
    void SetCurrentOperation(Operation& operation, bool stepsOverLeadingSubMove) override;
    /// Checks the move also when the machine is only being set up.
    void SetCurrentMove(const MovePlace& place) override;
    /// Jumps to just before the move, and has the controller make the last step.
    /// @param stepsOverLeadingSubMove goes on when it is one with which another operation begins
    /// @throws exceptions::vxRovanException 33 with the number of the operation
    void SetCurrentMove(MovePlace place, bool stepsOverLeadingSubMove);

    void RequireEquipment() const override;
    [[nodiscard]] bool HasEquipment() const noexcept { return m_failure == nullptr; }

    void OnCurrentMoveChanged() override;
    void HandleProgramStop() override;
    /// Whether stops of the programme pause the simulation.
    void SetStopsAtProgramStops(bool stops) noexcept { m_stopsAtProgramStops = stops; }
    [[nodiscard]] bool StopsAtProgramStops() const noexcept { return m_stopsAtProgramStops; }

    /// Takes a move that the host makes up, for the axes of the current operation as the host has named them.
    /// @throws misc::vxException for another number of axis values, and without a current operation
    void ApplyMove(const vxEnrichedPostedMove& move);

    // Steps. Moves are counted as users see them.

    void GoNStepsFw(std::int32_t count);
    void GoNStepsBk(std::int32_t count);
    void GoToNextMove();
    void GoToPrevMove();
    void GoToNextOperation();
    void GoToPrevOperation();
    [[nodiscard]] bool IsNextMoveAvailable() const;
    [[nodiscard]] bool IsPrevMoveAvailable() const;
    [[nodiscard]] bool IsNextOpAvailable() const;
    [[nodiscard]] bool IsPrevOpAvailable() const;

    /// @param progression from 0 to 1, by what the simulation steps by
    void SetCurrentMoveBySimulationProgression(double progression);
    /// @param time in seconds from the start of the programme
    void SetCurrentMoveByTime(float time);

    void MakeDetour(const std::function<void()>& walk) override;
    void GoToStart() override;
    void ReturnTo(const SimulationPosition& position) override;

    /// Where the simulation stands, and what the host has moved there itself.
    struct PlaceByHand
    {
        SimulationPosition position;
        Motion::Transforms transforms;
        Motion::AxisValues axes; ///< empty where they stand as the programme says
        bool isMoved = false;
    };
    [[nodiscard]] PlaceByHand GetPlaceByHand() const;
    /// Looks at the machine once all of it stands there. Tells the handlers.
    void ReturnTo(const PlaceByHand& place);
    /// Has work done that may walk the programme. What was moved by hand is put back to where it stood, unless a
    /// handler has gone elsewhere.
    void KeepPlaceByHand(const std::function<void()>& work);

    /// Tells the handlers what the host has to say about the operation.
    void AnnounceWarnings(const Programme& programme, const Operation& operation);

private:
    [[nodiscard]] bool IsAt(const Programme& programme, const Operation& operation) const noexcept;

    // A change of operation
    [[nodiscard]] bool TryToEquipMachine(Programme& programme, Operation& operation);
    [[nodiscard]] bool EquipMachine(Programme& programme, Operation& operation);
    void PoseMachine(const Operation& operation, const Operation* before);
    void ShowSpindleDirections(const Operation& operation);
    void AnnounceOperation(const Programme& programme, Operation& operation);

    // A jump
    void JumpTo(const Programme& programme, const MovePlace& place, bool stepsOverLeadingSubMove);
    [[nodiscard]] bool JumpBefore(const Programme& programme, const MovePlace& place);
    void ReplayLeadingSubMove(const Operation& operation);

    [[nodiscard]] bool IsMovedByHand() const;
    void MoveByHand(const PlaceByHand& place);
    [[nodiscard]] Move GetStart(const Operation& operation, const Move& move) const;
    [[nodiscard]] vxEnrichedPostedMove CompleteHostMove(const Operation& operation,
                                                        const vxEnrichedPostedMove& move) const;
    void FlushPicture();

    Core& m_core;
    Rooms m_rooms;
    std::exception_ptr m_failure; ///< of the last change of operation
    bool m_stopsAtProgramStops = true;
};

} // namespace shell
