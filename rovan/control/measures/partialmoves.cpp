/*
 * Works out moves that stop partway between two neighbouring moves, and finds where a point of a
 * measure lies among the moves. EndOnTheWay does the interpolation for both ways of asking:
 * BuildPartialMove hands out a copy that the caller owns, while FindPlaceOnTheWay writes into the
 * caller's room and returns a pointer to it. Completions within MoveMeasure::Tolerance of a whole
 * move give that move itself instead of a part.
 */
#include <rovan/control/measures/partialmoves.h>

#include <rovan/control/measures/MoveMeasure.h>
#include <rovan/control/measures/shortways.h>
#include <rovan/errors/vxRovanException.h>

#include <misc/messages/codes.h>

#include <cmath>

using opCollection::Direction;
using opCollection::MovePlace;
using opCollection::vxRovanCoreMove;

namespace
{

[[noreturn]] void ThrowNoNeighbours()
{
    throw exceptions::vxRovanException(codes::NoNeighbours, u"Cannot determine neighbors properly");
}

/// @param partial the next move
void EndOnTheWay(SteppedSimulation& simulation, const MovePlace& previous, const MovePlace& next, double completion,
                 vxRovanCoreMove& partial)
{
    // The partial move has to be a copy of the next one already: only completion, time and axis
    // values are replaced here, and the rest stays as copied.
    const std::span<const float> start = previous.move->GetAxisValues();
    const std::span<const float> end = next.move->GetAxisValues();
    if (start.size() != end.size())
        throw exceptions::vxRovanException(codes::DifferentAxisCounts,
                                           u"Different axis count for two adjacent real complex moves");

    partial.SetCompletionFactor(completion);
    partial.SetTime(static_cast<float>(next.move->GetTime() * completion));
    for (std::size_t axis = 0; axis < end.size(); ++axis)
        partial.SetAxisValue(axis, static_cast<float>(start[axis] + double(end[axis] - start[axis]) * completion));
    // These axes overwrite the straight interpolation above. Halfway from 350 to 10 degrees that
    // gives 180, but the short way of 20 degrees gives 360.
    for (const std::size_t axis : FindShortWayAxes(simulation, *next.operation, *next.move, start))
        partial.SetAxisValue(axis, static_cast<float>(start[axis] + GetShortWay(start[axis], end[axis]) * completion));
    if (completion != 1)
        simulation.KeepToolPoint(previous, next, partial);
}

} // namespace

PartialMove BuildPartialMove(SteppedSimulation& simulation, const MovePlace& previous, const MovePlace& next,
                             double completion)
{
    const auto partial = misc::MakeAutoPointer<vxRovanCoreMove>(*next.move);
    EndOnTheWay(simulation, previous, next, completion, *partial);
    return partial;
}

PartialMove GetMoveOnTheWay(SteppedSimulation& simulation, std::uint32_t nciNr, double completion)
{
    const auto programme = simulation.GetProgramme();
    const MovePlace place = programme->GetMoveByNciNumber(nciNr);
    // This comes before the search for a neighbour, so the first move can be had as a whole
    // although nothing precedes it.
    if (std::abs(completion - 1) <= MoveMeasure::Tolerance)
        return misc::MakeAutoPointer<const vxRovanCoreMove>(*place.move);
    MovePlace previous = place;
    if (!programme->StepMove(previous, Direction::Backward))
        ThrowNoNeighbours();
    return BuildPartialMove(simulation, previous, place, completion);
}

PlaceOnTheWay FindPlaceOnTheWay(SteppedSimulation& simulation, const opCollection::vxRovanOperationListImpl& programme,
                                const MoveMeasure& measure, double point, std::uint32_t nearest, vxRovanCoreMove& room)
{
    const std::uint32_t number = measure.FindMove(point, nearest);
    const MovePlace place = programme.GetMoveByNciNumber(number);
    // The measure holds the ends of moves, so this is how far the point lies beyond the end of the
    // move found.
    const double done = point - measure.At(number);
    if (number == 1 && done < -MoveMeasure::Tolerance && !programme.IsLastMove(place.move))
        ThrowNoNeighbours();
    MovePlace next = place;
    if (done <= MoveMeasure::Tolerance || !programme.StepMove(next, Direction::Forward) ||
        next.operation != place.operation) // there is no way from one operation to the next
        return {place, {}};
    // With ends at 10 and 14, a point at 11 has done 1 of 4, a completion of 0.25 of the next
    // move.
    const double completion = done / (measure.At(number + 1) - measure.At(number));
    if (completion <= MoveMeasure::Tolerance) // rounded, as below
        return {place, {}};
    if (completion >= 1 - MoveMeasure::Tolerance)
        return {next, {}};
    room = *next.move;
    EndOnTheWay(simulation, place, next, completion, room);
    return {place, misc::Borrow<const vxRovanCoreMove>(&room)};
}
