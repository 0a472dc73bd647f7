#pragma once

#include <cadcam/cutters/vx2dCutter.h>

#include <misc/core/vxAutoPointer.h>

namespace intersect::vx2dCutterFactory
{

/// What lies beside the curve, up to the half width away: a strip for an arc, a rectangle for a line, a disc for a
/// point. It has no round ends.
/// @throws misc::vxException "Not implemented" for polylines and contours, vxcadcamException NullVector for a line
/// without length and an arc without radius
[[nodiscard]] misc::vxAutoPointer<vx2dCutter> CreateCutter(const cadcam::vx2dGeometry<double>& curve, double halfWidth);

} // namespace intersect::vx2dCutterFactory
