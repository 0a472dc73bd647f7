/*
 * Answers questions about a position in a programme: whether it belongs there, whether it is the
 * end, how many moves are done, and which move lies a number of steps away.
 */
#include <rovan/control/modes/places.h>

#include <algorithm>

using opCollection::MovePlace;
using opCollection::vxRovanOperationListImpl;

bool IsStandingIn(const vxRovanOperationListImpl& programme, const SimulationPosition& position) noexcept
{
    // Comparing the operation itself, not just its index, rules out a position from another
    // programme.
    return position.operation != nullptr && !position.move.IsEnd() &&
           programme.GetOperationAt(position.operation->index) == position.operation;
}

bool IsAtEnd(const vxRovanOperationListImpl& programme, const SimulationPosition& position)
{
    return position.completion == 1 && IsStandingIn(programme, position) && programme.IsLastMove(position.move);
}

double CountMoves(const SimulationPosition& position)
{
    // Halfway through move 4, three and a half moves are done: 4 - 1 + 0.5.
    return position.move.IsEnd() ? 0 : position.move->GetNciNr() - 1 + position.completion;
}

std::optional<MovePlace> FindPlaceAhead(const vxRovanOperationListImpl& programme, const MovePlace& place,
                                        std::int64_t count, bool skipsSubMoves)
{
    if (count == 1 && !place.move->IsSubMove()) // as in most ticks
        if (MovePlace next = place;
            programme.StepMove(next, opCollection::Direction::Forward) && !(skipsSubMoves && next.move->IsSubMove()))
            return next;

    const opCollection::vxRovanCoreMove& last = *programme.GetLastMove();
    // Clamping in 64 bits comes before the narrowing, so that steps back beyond the start end at 1
    // instead of wrapping round.
    const auto find = [&](std::int64_t number, std::uint32_t largest)
    { return static_cast<std::uint32_t>(std::clamp<std::int64_t>(number, 1, largest)); };

    MovePlace found;
    if (skipsSubMoves)
    {
        if (place.move->IsSubMove() && count > 0)
            --count; // the first step leads to the move to which it belongs
        found = programme.GetMoveByBlockNumber(find(place.move->GetBlockNr() + count, last.GetBlockNr()));
    }
    else
        found = programme.GetMoveByNciNumber(find(place.move->GetNciNr() + count, last.GetNciNr()));
    // Stepping on from the last move, for one, is clamped to the same move, which counts as no
    // place ahead.
    return found.move != place.move ? std::optional(found) : std::nullopt;
}
