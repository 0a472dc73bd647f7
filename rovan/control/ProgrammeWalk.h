#pragma once

#include <rovan/control/SimulationPosition.h>

#include <functional>

/// The way of a simulation through its programme. All that depends on the position follows.
class ProgrammeWalk
{
public:
    /// Equips the machine for the operation and stands at its first move, or after it when that is a sub-move to step
    /// over. Tells the handlers.
    virtual void SetCurrentOperation(opCollection::vxRovanCoreOperation& operation, bool stepsOverLeadingSubMove) = 0;
    /// Nothing is simulated with the tools and parts of another operation.
    /// @throws what has kept the machine from being equipped for the current operation
    virtual void RequireEquipment() const = 0;
    /// Jumps to just before the move, and has the controller make the last step. The handlers hear of the move only.
    virtual void SetCurrentMove(const opCollection::MovePlace& place) = 0;
    /// Tells the handlers that the position is another one. A stop of the programme may pause the simulation here.
    virtual void OnCurrentMoveChanged() = 0;
    /// Pauses, if the host wants that at stops of the programme, and tells the handlers of the stop.
    virtual void HandleProgramStop() = 0;

    /// Lets somebody walk the programme while nobody hears or sees it and nothing is checked. Then all is as before,
    /// also when the walk throws: the position, the status, the machine.
    virtual void MakeDetour(const std::function<void()>& walk) = 0;
    /// Stands at the first move. All axes are where the programme begins, also those that the host has moved by hand.
    virtual void GoToStart() = 0;
    /// Stands there, also within a move, and tells nobody.
    virtual void ReturnTo(const SimulationPosition& position) = 0;

protected:
    ~ProgrammeWalk() = default;
};
