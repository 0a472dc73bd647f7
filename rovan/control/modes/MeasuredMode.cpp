/*
 * Drives the simulation to points of a measure instead of to ends of moves. StepTo and JumpTo both
 * look up the place for a point, bring the simulation to the last whole move before it, and then
 * add the partial move if one is left. StepTo gets there by LongStep, which can be interrupted,
 * while JumpTo sets the move directly. The target and the place reached by the last step are kept,
 * so that the next one can tell whether it goes on from there.
 */
#include <rovan/control/modes/MeasuredMode.h>

#include <rovan/control/modes/checksontheway.h>
#include <rovan/control/modes/places.h>

#include <algorithm>
#include <utility>

namespace
{

/// The tip of the tool can only be kept on a line (RTCP) once the machine has the tool of the operation.
/// @param before the operation in which the simulation stood when the part was built
PartialMove BuildInPlace(SteppedSimulation& simulation, PartialMove part, const SteppedSimulation::Operation* before)
{
    // In another operation the part is built anew from its number and completion, now that the
    // simulation stands there.
    if (simulation.GetPosition().operation == before)
        return part;
    return GetMoveOnTheWay(simulation, part->GetNciNr(), part->GetCompletionFactor());
}

/// Whether a handler has left the simulation where the part can follow.
bool IsBefore(const SimulationPosition& position, const opCollection::vxRovanCoreMove& part)
{
    // Half of move 8 can follow the end of move 7 or a stop at 0.3 of move 8, but not one at 0.6.
    const std::uint32_t number = position.move->GetNciNr();
    return position.completion == 1 ? number + 1 == part.GetNciNr()
                                    : number == part.GetNciNr() && position.completion < part.GetCompletionFactor();
}

} // namespace

void MeasuredMode::Reset()
{
    m_target = 0;
}

double MeasuredMode::GetPoint() const
{
    return IsStandingIn(*GetSimulation().GetProgramme(), GetSimulation().GetPosition()) ? GetPoint(*GetMeasure()) : 0;
}

double MeasuredMode::GetPoint(const MoveMeasure& measure) const
{
    const SimulationPosition& position = GetSimulation().GetPosition();
    return IsStandingIn(*GetSimulation().GetProgramme(), position)
               ? measure.At(position.move->GetNciNr(), position.completion)
               : 0;
}

double MeasuredMode::GetLastTarget(double point) const
{
    // Comparing for equality works because m_reached comes from the same calculation: it differs
    // only if the simulation has moved since. If a tick aimed at 12 and stopped at 10, the next
    // one counts from 12.
    return CountMoves(GetSimulation().GetPosition()) == m_reached ? std::max(m_target, point) : point;
}

void MeasuredMode::StepTo(const MoveMeasure& measure, double target)
{
    const auto programme = GetSimulation().GetProgramme();
    const SimulationPosition& position = GetSimulation().GetPosition();
    if (!IsStandingIn(*programme, position))
        return;

    m_target = std::min(target, measure.GetTotal());
    opCollection::vxRovanCoreMove room; // each step has its own: handlers may make others meanwhile
    // At the end of the programme no search is needed. Only the move of this place is read below,
    // not its operation.
    PlaceOnTheWay place{{position.operation, programme->GetLastMove()}, {}};
    if (m_target < measure.GetTotal() - MoveMeasure::Tolerance)
        place = FindPlaceOnTheWay(GetSimulation(), *programme, measure, m_target, position.move->GetNciNr(), room);
    // Has to be taken before the step, since position is a reference and changes with the
    // simulation.
    const auto* const operation = position.operation;
    const opCollection::vxRovanCoreMove& move = place.partialMove ? *place.partialMove : *place.place.move;

    const bool isThere =
        LongStep({.nciNr = move.GetNciNr(), .completion = move.GetCompletionFactor(), .isInterruptible = true});
    // Handlers may have changed the position or the programme during the step, so both are checked
    // again before the part is added.
    if (isThere && place.partialMove && IsStandingIn(*programme, position) && IsBefore(position, move))
    {
        const PartialMove part = BuildInPlace(GetSimulation(), std::move(place.partialMove), operation);
        if (IsCheckingOnTheWay(GetSimulation()))
            ShowPartialMove(part);
        else
            ApplyPartialMove(part);
    }
    // Noted after an interrupted step too, which is what lets GetLastTarget recognise it.
    m_reached = CountMoves(position);
}

void MeasuredMode::JumpTo(double point, std::uint32_t nearest)
{
    Reset();
    const auto programme = GetSimulation().GetProgramme();
    if (programme->Empty())
        return;
    const SimulationPosition& position = GetSimulation().GetPosition();
    const auto* const operation = position.operation;
    opCollection::vxRovanCoreMove room;
    PlaceOnTheWay place = FindPlaceOnTheWay(GetSimulation(), *programme, *GetMeasure(), point, nearest, room);
    // When the simulation already stands at the end of the right move and only a part is to
    // follow, the move needn't be set again.
    if (!place.partialMove || position.move != place.place.move || position.completion != 1)
        GetSimulation().GetWalk().SetCurrentMove(place.place);
    if (place.partialMove && IsStandingIn(*programme, position) && IsBefore(position, *place.partialMove))
        ApplyPartialMove(BuildInPlace(GetSimulation(), std::move(place.partialMove), operation));
}
