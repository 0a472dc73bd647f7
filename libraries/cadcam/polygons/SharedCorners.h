#pragma once

#include <cadcam/values/BoxTree.h>

#include <cstddef>
#include <span>
#include <vector>

namespace cadcam
{

/// Lets outlines that nearly meet do so exactly.
///
/// Edges that lie side by side but for a rounding error cross each other any number of times, or not at all, and what
/// follows from that contradicts itself. So corners within the tolerance of each other become one, and edges get a
/// corner wherever one of another outline lies that close to them. Then outlines share whole edges, or meet at angles
/// that are easy to tell.
class SharedCorners
{
public:
    using Point = vxTPoint2d<double>;

    /// @param corners those of all outlines; of several that become one, the first stays where it is
    SharedCorners(std::span<const Point> corners, double tolerance);

    [[nodiscard]] double GetTolerance() const noexcept { return m_tolerance; }

    /// The closed outline as it runs through the shared corners, without parts that lead there and back; empty when it
    /// encloses nothing any more.
    [[nodiscard]] std::vector<Point> Connect(const std::vector<Point>& outline) const;

private:
    [[nodiscard]] Point GetShared(const Point& corner) const;
    [[nodiscard]] std::vector<Point> GetCornersBetween(const Point& start, const Point& end) const;

    double m_tolerance;
    std::vector<Point> m_corners;
    BoxTree m_tree;
};

} // namespace cadcam
