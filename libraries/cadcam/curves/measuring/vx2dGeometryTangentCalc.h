#pragma once

#include <cadcam/curves/vx2dGeometry.h>

namespace cadcam::vx2dGeometryTangentCalc
{

/// The way the curve runs at the parameter, from 0 at its start to 1 at its end. Its length means nothing. A polyline
/// tells it only at its ends.
/// @throws misc::vxRangeException<double> for other parameters, misc::vxException "Not implemented" for a point and
/// "...Can't determine tangent for empty ..." for a curve without segments
[[nodiscard]] vxTPoint2d<double> GetDirection(const vx2dGeometry<double>& curve, double parameter);

} // namespace cadcam::vx2dGeometryTangentCalc
