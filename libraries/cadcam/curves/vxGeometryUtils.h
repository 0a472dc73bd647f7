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

/// Null when the curve is anything but an arc.
[[nodiscard]] inline const vx2dArc<double>* AsArc(const vx2dGeometry<double>& curve)
{
    using Arc = vx2dArc<double>;
    return VisitGeometry(
        curve,
        [](const Arc& arc) { return &arc; },
        [](const vx2dGeometry<double>&) { return static_cast<const Arc*>(nullptr); });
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
