#pragma once

#include <cadcam/curves/vx2dGeometry.h>

#include <misc/core/vxAutoPointer.h>

/// Pieces of lines and arcs.
namespace intersect
{

/// From one parameter of vxGeometryEvaluator to another; backwards when the second one is smaller. A piece of an arc
/// that hardly bends is a line. From 0 to 1 the result is a copy.
/// @throws misc::vxException "Not implemented" for other kinds of curves
[[nodiscard]] misc::vxAutoPointer<cadcam::vx2dGeometry<double>>
GetSubGeometry(const cadcam::vx2dGeometry<double>& curve, double from, double to);

/// The part between two points on the curve.
/// @throws misc::vxException as vxGeometryEvaluator::GetParameterFromPoint
[[nodiscard]] misc::vxAutoPointer<cadcam::vx2dGeometry<double>>
GetSubGeometry(const cadcam::vx2dGeometry<double>& curve, const cadcam::vxTPoint2d<double>& from,
               const cadcam::vxTPoint2d<double>& to);

} // namespace intersect
