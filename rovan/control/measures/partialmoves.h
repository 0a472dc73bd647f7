#pragma once

#include <rovan/control/SteppedSimulation.h>

class MoveMeasure;

/// Moves that end on the way from one move of the programme to the next. They have the number of the next one, and say
/// how much of it is carried out.
using PartialMove = misc::vxAutoPointer<const opCollection::vxRovanCoreMove>;

/// @param completion above 0 and up to 1
/// @throws exceptions::vxRovanException DifferentAxisCounts when there is no way between the two
[[nodiscard]] PartialMove BuildPartialMove(SteppedSimulation& simulation, const opCollection::MovePlace& previous,
                                           const opCollection::MovePlace& next, double completion);

/// The move with this number, or the part of it.
/// @throws misc::vxException for a number that the programme doesn't have
/// @throws exceptions::vxRovanException NoNeighbours for a part of the first move, which comes from nowhere
[[nodiscard]] PartialMove GetMoveOnTheWay(SteppedSimulation& simulation, std::uint32_t nciNr, double completion);

/// Where the machine is at some point of the way.
struct PlaceOnTheWay
{
    opCollection::MovePlace place; ///< the last move that is carried out
    PartialMove partialMove;       ///< null at the end of that move
};

/// The programme has to have moves.
/// @param nearest the number of a move; see MoveMeasure::FindMove
/// @param room where a partial move lies; it has to stay as long as what is returned
/// @throws exceptions::vxRovanException NoNeighbours for a point before the programme
[[nodiscard]] PlaceOnTheWay FindPlaceOnTheWay(SteppedSimulation& simulation,
                                              const opCollection::vxRovanOperationListImpl& programme,
                                              const MoveMeasure& measure, double point, std::uint32_t nearest,
                                              opCollection::vxRovanCoreMove& room);
