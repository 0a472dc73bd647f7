/*
 * Picks a move as the target of each tick and lets LongStep carry out the way to it, stopping only
 * at the ends of moves.
 */
#include <rovan/control/modes/vxRovanMoveBasedMode.h>

#include <rovan/control/modes/places.h>

#include <algorithm>
#include <cmath>

namespace
{

/// More moves than a programme can have.
constexpr int HighestSpeed = 32;

/// Ticks come days apart.
constexpr double LongestPeriod = 1e9;

} // namespace

double vxRovanMoveBasedMode::GetStepFactor(short speed) const
{
    // Speeds below 0 count as 0 here, so they still go one move a tick and GetTickPeriod alone
    // slows them down.
    return std::exp2(std::clamp<int>(speed, 0, HighestSpeed));
}

std::uint32_t vxRovanMoveBasedMode::GetTickPeriod(short speed) const
{
    // Speed -1 gives 1 ms, and speed -3 gives 1.8 * 1.8 = 3.24, rounded up to 4 ms. The limit
    // keeps the cast in range even where the power becomes infinite.
    return speed < 0 ? static_cast<std::uint32_t>(std::min(std::ceil(std::pow(1.8, -speed - 1)), LongestPeriod)) : 0;
}

void vxRovanMoveBasedMode::Advance(bool isPictureHeld)
{
    const opCollection::vxRovanOperationListImpl& programme = *GetSimulation().GetProgramme();
    const SimulationPosition& position = GetSimulation().GetPosition();
    if (!IsStandingIn(programme, position))
        return;

    opCollection::CoreMoves::Position target = position.move; // when only a part of it is carried out
    if (isPictureHeld)
        target = programme.GetLastMove();
    else if (position.completion == 1)
    {
        const auto ahead =
            FindPlaceAhead(programme, position, static_cast<std::int64_t>(GetStepFactor(GetSimulationSpeed())), true);
        if (!ahead)
            return;
        target = ahead->move;
    }
    LongStep({.nciNr = target->GetNciNr(), .isInterruptible = true});
}
