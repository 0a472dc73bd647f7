#pragma once

#include <post/toolpaths/FreeAxis.h>

#include <cstdint>
#include <vector>

namespace post
{

/// Where a free axis puts the tool. Of a table, it is on one side of the axis: there one of the linear axes stands
/// still, such as one that the machine can't move.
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
        std::size_t axis = 0; ///< that stands still: X, Y or Z
        bool rises = false;   ///< whether its value would grow with the angle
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
    [[nodiscard]] const vxQDLParam& GetParameters() const noexcept { return m_solver.GetParameters(); }
    [[nodiscard]] bool IsLocked(std::size_t axis) const noexcept;
    [[nodiscard]] bool HasPreferredAngle() const noexcept;
    void Rank(std::vector<Side>& sides, const PostedStep& start) const;
    [[nodiscard]] double GetWantedWay(const PostedStep& step) const noexcept;
    [[nodiscard]] bool IsInTravel(const PostedStep& step) const;
    bool StandStill(PostedStep& step, const PostedStep* previous, const Side& side, const FreeAxis::Wave& wave) const;
    void TakeNearerSide(PostedStep& step, const PostedStep& previous, double angle) const;
    bool TurnTowards(PostedStep& step, const std::array<FreeAxis::Wave, 3>& waves) const;
    bool TurnIntoTravel(PostedStep& step, const PostedStep* previous) const;

    const PoseSolver& m_solver;
    const FreeAxis& m_axis;
};

} // namespace post
