#include <cadcam/contours/SkippedPoints.h>

#include <cadcam/curves/measuring/vxMinSquaredDistance.h>

#include <algorithm>
#include <ranges>
#include <utility>

namespace cadcam
{
namespace
{

using Points = std::vector<vxTPoint2d<double>>;

/// Appends the corners that lie to the right of all lines from the first of the sorted points to the last.
template <class SortedPoints>
void AppendRightHull(const SortedPoints& points, Points& hull)
{
    const std::size_t first = hull.size();
    for (const auto& point : points)
    {
        while (hull.size() >= first + 2 && Cross(hull.back() - hull.end()[-2], point - hull.back()) <= 0)
            hull.pop_back();
        hull.push_back(point);
    }
    hull.pop_back(); // the other side begins with it
}

Points GetConvexHull(Points points)
{
    std::ranges::sort(points, {}, [](const auto& point) { return std::pair(point.x, point.y); });
    Points hull;
    AppendRightHull(points, hull);
    AppendRightHull(std::views::reverse(points), hull);
    return hull;
}

} // namespace

void SkippedPoints::Add(const Point& point)
{
    m_points.push_back(point);
    if (m_points.size() < m_limit)
        return;
    m_points = GetConvexHull(std::move(m_points));
    m_limit = 2 * m_points.size() + FewPoints;
}

bool SkippedPoints::AreNear(const Point& start, const Point& end, double tolerance) const
{
    return std::ranges::all_of(
        m_points,
        [&](const Point& point)
        { return vxMinSquaredDistance::Calculate(point, start, end).squaredDistance <= tolerance * tolerance; });
}

} // namespace cadcam
