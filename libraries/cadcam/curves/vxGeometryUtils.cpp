/*
 * Compares a curve's box with the box of its two ends, side by side.
 */
#include <cadcam/curves/vxGeometryUtils.h>

#include <algorithm>
#include <cmath>
#include <utility>

namespace cadcam
{

bool vxGeometryUtils::AreExtremaAtEndPoints(const vx2dGeometry<double>& curve)
{
    const vx2dBoundingBox<double> box = curve.GetBoundingBox();
    vx2dBoundingBox<double> ends;
    ends.Extend(curve.GetStartPoint());
    ends.Extend(curve.GetEndPoint());

    const std::pair<double, double> sides[] = {
        {ends.min.x, box.min.x}, {ends.max.x, box.max.x}, {ends.min.y, box.min.y}, {ends.max.y, box.max.y}};
    // The coordinate furthest from 0 sets the tolerance: at 1000 the sides may differ by 1e-9. If
    // all are 0, so is the tolerance, and equal sides still pass.
    double scale = 0;
    for (const auto& [left, right] : sides)
        scale = std::max({scale, std::abs(left), std::abs(right)});
    return std::ranges::all_of(sides, [scale](const auto& side)
                               { return std::abs(side.first - side.second) <= scale * 1e-12; });
}

} // namespace cadcam
