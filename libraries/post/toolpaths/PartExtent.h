#pragma once

#include <post/builders/PoseSolver.h>

#include <vector>

namespace post
{

/// How far a toolpath reaches with its cuts, and what else the tool is to stay clear of. That is all that posting knows
/// of the part.
class ROVAN_API PartExtent
{
public:
    using Point = vxMachDef::Point;
    using Line = std::array<Point, 2>;

    /// Goes through all steps once.
    PartExtent(const PostedSteps& steps, const PoseSolver& solver);

    /// Whether a straight line stays that far away. What is hollow counts as full.
    [[nodiscard]] bool IsOutside(const Line& line, double distance) const noexcept;

    /// The same for a line without an end, which has left the part on the side to which it points: either along
    /// itself, or along an axis of the part or the way from its middle, if it leans from it by no more than 60 degrees.
    /// So it also keeps clear of what may lie behind the cuts.
    /// @param start of the line
    /// @param direction of length 1
    [[nodiscard]] bool HasLeft(const Point& start, const Point& direction, double distance) const noexcept;

private:
    std::vector<Point> m_outermost; ///< of the points, the outermost ones in many directions
    Point m_middle;
    double m_bulge = 0; ///< how far others may lie outside of these
};

} // namespace post
