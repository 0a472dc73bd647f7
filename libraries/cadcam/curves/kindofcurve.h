#pragma once

#include <cadcam/curves/visitgeometry.h>

/// Is it a line or an arc? To do something with the answer, VisitGeometry is handier.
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

} // namespace cadcam::vxGeometryUtils
