#pragma once

#include <cadcam/values/vxTPoint2d.h>

#include <cstddef>
#include <vector>

namespace cadcam
{

/// The points that a line is to skip. Of all points, a corner of their convex hull lies furthest from any line, so the
/// others are forgotten now and then.
class SkippedPoints
{
public:
    using Point = vxTPoint2d<double>;

    void Add(const Point& point);

    /// Whether none lies further than the tolerance from the line between these ends. False for what is no number.
    [[nodiscard]] bool AreNear(const Point& start, const Point& end, double tolerance) const;

private:
    static constexpr std::size_t FewPoints = 16;

    std::vector<Point> m_points;
    std::size_t m_limit = FewPoints;
};

} // namespace cadcam
