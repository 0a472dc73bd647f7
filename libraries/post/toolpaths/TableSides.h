#pragma once

#include <post/toolpaths/FreeAxis.h>

#include <cstdint>
#include <optional>
#include <vector>

namespace post
{

/// Where a free axis puts the tool. That of a table keeps it on one side of its own line all the time, so that one of
/// the linear axes stands still, such as one that the machine can't move. That of a head turns only where the linear
/// axes need it.
class ROVAN_API TableSides
{
public:
    struct Side
    {
        enum Kind : std::uint8_t
        {
            StandStill, ///< one linear axis has the same value all the time
            Towards,    ///< the tool is as far as it gets in the direction that the parameters name
            Anywhere    ///< the linear axes are within their travel
        };
        Kind kind = Anywhere;
        std::size_t axis = 0;    ///< that stands still: X, Y or Z
        bool isOpposite = false; ///< where its value would fall with the angle, or away from the direction
    };

    /// Both have to live as long as this.
    TableSides(const PoseSolver& solver, const FreeAxis& axis) : m_solver(solver), m_axis(axis) {}

    /// In the order in which they are to be tried, by what the parameters say of the start.
    /// @param start beside the axis, or the sides are all the same to it
    [[nodiscard]] std::vector<Side> Order(const PostedStep& start) const;

    /// Turns the free axis so that the tool stands on that side.
    /// @param previous may be missing
    /// @returns false where it can't
    bool Place(PostedStep& step, const PostedStep* previous, const Side& side) const;

    /// Whether the linear axes keep their limits, if these count.
    [[nodiscard]] bool IsAllowed(const PostedStep& step) const;

    /// Whether it doesn't matter how the free axis turns.
    [[nodiscard]] bool IsOnAxis(const PostedStep& step) const;

private:
    using Waves = std::array<FreeAxis::Wave, 3>;

    [[nodiscard]] const vxQDLParam& GetParameters() const noexcept { return m_solver.GetParameters(); }
    [[nodiscard]] std::optional<double> FindStartAngle(const std::vector<Side>& sides, const PostedStep& start) const;
    [[nodiscard]] std::optional<double> FindAngle(const Waves& waves, const Side& side) const;
    bool TurnIntoTravel(PostedStep& step, const PostedStep* previous) const;

    const PoseSolver& m_solver;
    const FreeAxis& m_axis;
};

} // namespace post
