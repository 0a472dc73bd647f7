#pragma once

#include <cadcam/curves/visitgeometry.h>

/// What a curve is by itself; a contour that holds nothing but an arc is none.
namespace cadcam::vxGeometryUtils
{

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

/// Whether the curve stays within the box of its end points, as every line does.
[[nodiscard]] bool AreExtremaAtEndPoints(const vx2dGeometry<double>& curve);

} // namespace cadcam::vxGeometryUtils
