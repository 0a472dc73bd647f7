/*
 * Snaps the x and the y of each point separately to the smallest value of its group, then keeps
 * the snapped points sorted and without repeats. The constructor needs m_x and m_y complete before
 * it calls Unify, which looks values up in them. Find and GetPointsInBox search by halving, so
 * both depend on the order that IsPointBefore gives m_points.
 */
#include <cadcam/contours/vxUniquePointsSet.h>

#include <cadcam/errors/raising.h>

#include <algorithm>
#include <cmath>

namespace cadcam
{
namespace
{

using Point = vxUniquePointsSet::Point;

bool IsPointBefore(const Point& a, const Point& b) noexcept
{
    return a.y < b.y || (a.y == b.y && a.x < b.x);
}

std::vector<double> GetSmallestOfGroups(const std::vector<Point>& points, double Point::* axis, double tolerance)
{
    std::vector<double> values;
    values.reserve(points.size());
    for (const Point& point : points)
        values.push_back(point.*axis);
    std::ranges::sort(values);

    std::vector<double> smallest;
    // The distance counts from the smallest of the group, not from the neighbour, so a chain can't
    // stretch a group: with tolerance 1, the values 0, 0.8 and 1.6 give 0 and 1.6.
    for (const double value : values)
        if (smallest.empty() || value - smallest.back() > tolerance)
            smallest.push_back(value);
    return smallest;
}

double UnifyValue(double value, const std::vector<double>& uniqueValues, double tolerance)
{
    const auto above = std::ranges::upper_bound(uniqueValues, value);
    // The first test keeps std::prev off an empty list and off one whose values are all larger.
    // The negated <= turns away NaN as well.
    if (above == uniqueValues.begin() || !(value - *std::prev(above) <= tolerance))
        ThrowAt(u"cadcam::vxUniquePointsSet<double>::UnifyValue", u"not existing value in unique array");
    return *std::prev(above);
}

} // namespace

vxUniquePointsSet::vxUniquePointsSet(const std::vector<Point>& points, double tolerance)
    : m_tolerance(tolerance),
      m_x(GetSmallestOfGroups(points, &Point::x, tolerance)),
      m_y(GetSmallestOfGroups(points, &Point::y, tolerance))
{
    m_points.reserve(points.size());
    for (const Point& point : points)
        m_points.push_back(Unify(point));
    std::ranges::sort(m_points, IsPointBefore);
    const auto repeated = std::ranges::unique(m_points);
    m_points.erase(repeated.begin(), repeated.end());
}

Point vxUniquePointsSet::Unify(const Point& point) const
{
    return {UnifyValue(point.x, m_x, m_tolerance), UnifyValue(point.y, m_y, m_tolerance)};
}

Point vxUniquePointsSet::Find(const Point& point) const
{
    const Point unified = Unify(point);
    if (!std::ranges::binary_search(m_points, unified, IsPointBefore))
        ThrowAt(u"cadcam::vxUniquePointsSet<double>::Find",
                u"a point near the provided point doesn't appear in the set.");
    return unified;
}

std::vector<Point> vxUniquePointsSet::GetPointsInBox(const vx2dBoundingBox<double>& box) const
{
    // The order by y allows a jump past the lower border and a stop at the upper one; x needs its
    // own test.
    const auto first = std::ranges::upper_bound(m_points, box.min.y, {}, &Point::y);
    std::vector<Point> inside;
    for (auto point = first; point != m_points.end() && point->y < box.max.y; ++point)
        if (box.min.x < point->x && point->x < box.max.x)
            inside.push_back(*point);
    return inside;
}

} // namespace cadcam
