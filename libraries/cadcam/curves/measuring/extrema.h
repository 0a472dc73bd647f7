#pragma once

#include <cadcam/curves/vx2dGeometry.h>

#include <algorithm>
#include <vector>

namespace cadcam::vxGeometryUtils
{

/// Whether the curve stays within the box of its two end points.
[[nodiscard]] bool AreExtremaAtEndPoints(const vx2dGeometry<double>& curve);

/// Whether all do. Takes any pointers, none of them null.
template <class Pointer>
[[nodiscard]] bool AreExtremaAtEndPoints(const std::vector<Pointer>& curves)
{
    return std::ranges::all_of(curves, [](const Pointer& curve) { return AreExtremaAtEndPoints(*curve); });
}

} // namespace cadcam::vxGeometryUtils
