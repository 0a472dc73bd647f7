#pragma once

#include <cstddef>
#include <span>
#include <vector>

class SteppedSimulation;
namespace opCollection
{
struct MovePlace;
class vxRovanCoreMove;
class vxRovanCoreOperation;
}

/// The rotary axes that the move turns the short way round, wherever their values lie, by their places in the move. An
/// axis with limits or fixed positions can't, and half a turn has no short way.
/// @param before the axis values from which the move starts
[[nodiscard]] std::vector<std::size_t> FindShortWayAxes(SteppedSimulation& simulation,
                                                        const opCollection::vxRovanCoreOperation& operation,
                                                        const opCollection::vxRovanCoreMove& move,
                                                        std::span<const float> before);

/// How far rotary axes turn on the way between two moves of an operation, in degrees: the largest of them.
[[nodiscard]] double GetLargestTurn(SteppedSimulation& simulation, const opCollection::MovePlace& previous,
                                    const opCollection::MovePlace& next);

/// From one angle to the other, in degrees; less than 0 where the angle falls.
[[nodiscard]] double GetShortWay(double before, double after);
