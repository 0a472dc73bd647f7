#pragma once

#include <post/builders/PoseSolver.h>

#include <algorithm>
#include <cmath>
#include <limits>

namespace post
{

/// Angles of one rotary axis, in degrees, as it goes through them.
struct AngleRange
{
    double lowest = std::numeric_limits<double>::infinity();
    double highest = -std::numeric_limits<double>::infinity();

    [[nodiscard]] bool IsEmpty() const noexcept { return lowest > highest; }

    void Add(double angle) noexcept
    {
        lowest = std::min(lowest, angle);
        highest = std::max(highest, angle);
    }
};

/// The whole turns that bring angles within the travel of their axis: none when the fewest are more than the most.
struct WholeTurns
{
    WholeTurns(const AngleRange& range, const AngleRange& travel) noexcept
        : fewest(std::ceil((travel.lowest - range.lowest) / 360)),
          most(std::floor((travel.highest - range.highest) / 360))
    {
    }

    [[nodiscard]] bool HasAny() const noexcept { return fewest <= most; }

    double fewest;
    double most;
};

/// How far a rotary axis goes, with what counts as inside.
[[nodiscard]] inline AngleRange GetTravel(const PoseSolver& solver, std::size_t axis) noexcept
{
    const RotaryAxis& limits = solver.GetMachine().GetRotaryAxes()[axis];
    const double tolerance = solver.GetParameters().angleTolForMachineLimits;
    return {limits.minimum - tolerance, limits.maximum + tolerance};
}

} // namespace post
