#pragma once

#include <post/builders/PoseSolver.h>

#include <algorithm>
#include <cmath>
#include <limits>

namespace post
{

inline constexpr double WholeTurn = 360;

/// Angles of one rotary axis, in degrees.
struct AngleRange
{
    double lowest = std::numeric_limits<double>::infinity();
    double highest = -std::numeric_limits<double>::infinity();

    void Add(double angle) noexcept
    {
        lowest = std::min(lowest, angle);
        highest = std::max(highest, angle);
    }

    [[nodiscard]] bool Holds(const AngleRange& other) const noexcept
    {
        return other.lowest >= lowest && other.highest <= highest;
    }
    [[nodiscard]] bool Holds(double angle) const noexcept { return angle >= lowest && angle <= highest; }

    /// Shifts the range by whole turns.
    [[nodiscard]] AngleRange Shift(double turn) const noexcept { return {lowest + turn, highest + turn}; }

    /// The whole turns, in degrees, that bring other angles as low into this range as they get.
    [[nodiscard]] double GetLowestShift(const AngleRange& other) const noexcept
    {
        return WholeTurn * std::ceil((lowest - other.lowest) / WholeTurn);
    }
};

/// How far a rotary axis goes, with what counts as inside.
[[nodiscard]] inline AngleRange GetTravel(const PoseSolver& solver, std::size_t axis) noexcept
{
    const RotaryAxis& limits = solver.GetMachine().GetRotaryAxes()[axis];
    const double tolerance = solver.GetParameters().angleTolForMachineLimits;
    return {limits.minimum - tolerance, limits.maximum + tolerance};
}

[[nodiscard]] inline AngleRange GetAngles(const PostedSteps& steps, std::size_t axis) noexcept
{
    AngleRange range;
    for (const PostedStep& step : steps)
        range.Add(step.GetAngles()[axis]);
    return range;
}

} // namespace post
