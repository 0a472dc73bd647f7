#pragma once

#include <cadcam/values/BoundingBox.h>

#include <algorithm>

/// How boxes in the plane lie to each other and to points. Whether two boxes touch at all is asked of the box itself:
/// BoundingBox::Intersects.
namespace cadcam
{

enum class BoxRelation
{
    Disjoint = 0,
    TouchingAtCorner = 1,
    TouchingAlongEdge = 2,
    Overlapping = 3
};

[[nodiscard]] inline BoxRelation ClassifyBoxesOverlap(const vx2dBoundingBox<double>& a,
                                                      const vx2dBoundingBox<double>& b) noexcept
{
    constexpr BoxRelation ByTouchingAxes[] = {
        BoxRelation::Overlapping, BoxRelation::TouchingAlongEdge, BoxRelation::TouchingAtCorner};
    int touching = 0;
    for (const auto axis : Axes<vxTPoint2d<double>>)
    {
        const double low = std::max(a.min.*axis, b.min.*axis);
        const double high = std::min(a.max.*axis, b.max.*axis);
        if (low > high)
            return BoxRelation::Disjoint;
        touching += low == high ? 1 : 0;
    }
    return ByTouchingAxes[touching];
}

/// Whether a disc about the point reaches the box. A point inside is near at any distance.
[[nodiscard]] inline bool IsPointNearBox(const vxTPoint2d<float>& point, float distance,
                                         const vx2dBoundingBox<float>& box) noexcept
{
    const vxTPoint2d<float> gap = {std::max({box.min.x - point.x, 0.0F, point.x - box.max.x}),
                                   std::max({box.min.y - point.y, 0.0F, point.y - box.max.y})};
    return distance * distance >= GetSquaredLength(gap);
}

} // namespace cadcam
