#pragma once

#include <cadcam/values/BoundingBox.h>

#include <vector>

namespace cadcam
{

/// Lets points that are nearly in the same place become exactly the same.
///
/// Each coordinate goes down to the smallest one of its group. A group holds all x, or all y, that lie no more than the
/// tolerance above its smallest.
class vxUniquePointsSet
{
public:
    using Point = vxTPoint2d<double>;

    vxUniquePointsSet(const std::vector<Point>& points, double tolerance);

    /// What has become of a point of the set, or of one that is near enough to fall in the same groups.
    /// @throws misc::vxException "...: not existing value in unique array", "...: a point near the provided point
    /// doesn't appear in the set."
    [[nodiscard]] Point Find(const Point& point) const;

    /// All points, each once, from the lowest to the highest y, and from left to right where that is the same.
    [[nodiscard]] const std::vector<Point>& GetPoints() const noexcept { return m_points; }

    /// Those inside, in the same order; not those on the border.
    [[nodiscard]] std::vector<Point> GetPointsInBox(const vx2dBoundingBox<double>& box) const;

private:
    [[nodiscard]] Point Unify(const Point& point) const;

    double m_tolerance;
    std::vector<double> m_x; ///< the smallest of each group, in ascending order
    std::vector<double> m_y;
    std::vector<Point> m_points;
};

} // namespace cadcam
