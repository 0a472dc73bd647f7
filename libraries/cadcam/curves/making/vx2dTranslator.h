#pragma once

#include <cadcam/curves/vx2dArc.h>
#include <cadcam/curves/vx2dContour.h>
#include <cadcam/curves/vx2dLine.h>
#include <cadcam/curves/vx2dPolyLine.h>

/// Copies of curves that lie elsewhere by a vector. Unlike TransformContour this leaves the angles of arcs as they are,
/// bit for bit.
namespace cadcam::vx2dTranslator
{

/// @throws misc::vxException "Not implemented" for a point, also for one that a contour holds
[[nodiscard]] misc::vxAutoPointer<vx2dGeometry<double>> Translate(const vx2dGeometry<double>& curve,
                                                                  const vxTPoint2d<double>& vector);
[[nodiscard]] vx2dContour<double> Translate(const vx2dContour<double>& contour, const vxTPoint2d<double>& vector);

/// Points closer than 1e-12 to the one before are left out.
[[nodiscard]] vx2dPolyLine<double> Translate(const vx2dPolyLine<double>& polyLine, const vxTPoint2d<double>& vector);
[[nodiscard]] vx2dArc<double> Translate(const vx2dArc<double>& arc, const vxTPoint2d<double>& vector);
[[nodiscard]] vx2dLine<double> Translate(const vx2dLine<double>& line, const vxTPoint2d<double>& vector);

} // namespace cadcam::vx2dTranslator
