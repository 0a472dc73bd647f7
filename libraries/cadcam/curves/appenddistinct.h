#pragma once

#include <cadcam/values/vxTPoint2d.h>

#include <vector>

namespace cadcam
{

/// Whether polylines take the points for one: they are at most 1e-12 apart.
[[nodiscard]] inline bool IsSamePlace(const vxTPoint2d<double>& a, const vxTPoint2d<double>& b) noexcept
{
    return GetSquaredLength(a - b) <= 1e-24;
}

/// Appends the point unless it is in the same place as the last one.
inline void AppendDistinct(std::vector<vxTPoint2d<double>>& points, const vxTPoint2d<double>& point)
{
    if (points.empty() || !IsSamePlace(points.back(), point))
        points.push_back(point);
}

} // namespace cadcam
