#pragma once

#include <cadcam/curves/visitgeometry.h>

#include <algorithm>
#include <vector>

/// Simple questions about curves.
namespace cadcam::vxGeometryUtils
{

/// A contour that holds nothing but an arc is none.
template <class Kind>
[[nodiscard]] bool IsGeometry(const vx2dGeometry<double>& curve)
{
    return VisitGeometry(curve, [](const Kind&) { return true; }, [](const vx2dGeometry<double>&) { return false; });
}

[[nodiscard]] inline bool IsArc(const vx2dGeometry<double>& curve)
{
    return IsGeometry<vx2dArc<double>>(curve);
}
[[nodiscard]] inline bool IsLine(const vx2dGeometry<double>& curve)
{
    return IsGeometry<vx2dLine<double>>(curve);
}

/// Whether the curve stays within the box of its two end points.
[[nodiscard]] bool AreExtremaAtEndPoints(const vx2dGeometry<double>& curve);

/// Whether all do. Takes any pointers, none of them null.
template <class Pointer>
[[nodiscard]] bool AreExtremaAtEndPoints(const std::vector<Pointer>& curves)
{
    return std::ranges::all_of(curves, [](const Pointer& curve) { return AreExtremaAtEndPoints(*curve); });
}

} // namespace cadcam::vxGeometryUtils
