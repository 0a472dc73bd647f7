#pragma once

#include <rovan/control/measures/partialmoves.h>

struct StepTarget;

/// Whether the host wants collisions to be looked for at points between the ends of moves, too.
[[nodiscard]] bool IsCheckingOnTheWay(const SteppedSimulation& simulation);

/// The next of these points on the way of the move that is under way or comes next; null when the end of that move
/// comes before, or the target. A point at the target belongs to the way there.
/// @param programme the one that the simulation stands in
[[nodiscard]] PartialMove FindNextCheck(SteppedSimulation& simulation,
                                        const opCollection::vxRovanOperationListImpl& programme,
                                        const StepTarget& target);
