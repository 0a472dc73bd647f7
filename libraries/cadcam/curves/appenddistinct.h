#pragma once

#include <cadcam/values/tolerances.h>
#include <cadcam/values/vxTPoint2d.h>
#include <cadcam/values/vxTPoint3d.h>

#include <type_traits>
#include <vector>

namespace cadcam
{

/// Whether polylines take the points for one: they are at most 1e-12 apart, or 1e-6 for float.
template <class Point>
[[nodiscard]] bool IsSamePlace(const Point& a, const std::type_identity_t<Point>& b) noexcept
{
    using Number = decltype(Point::x);
    return GetSquaredLength(a - b) <= RoundingOf<Number> * RoundingOf<Number>;
}

/// Appends the point unless it is in the same place as the last one.
template <class Point>
void AppendDistinct(std::vector<Point>& points, const std::type_identity_t<Point>& point)
{
    if (points.empty() || !IsSamePlace(points.back(), point))
        points.push_back(point);
}

} // namespace cadcam
