#pragma once

#include <cadcam/curves/vx2dContour.h>

#include <cadcam/values/vxMatrix.h>

/// Places curves of the plane elsewhere in it. The last row of the matrices isn't read.
namespace cadcam
{

[[nodiscard]] vxTPoint2d<double> TransformPoint(const vxTPoint2d<double>& point,
                                                const vxMatrix<double, 3, 3>& matrix) noexcept;

/// A matrix that mirrors lets arcs run the other way round.
/// @throws misc::vxException "Not implemented" when the contour holds a point; "...: Arc end points are in conflict
/// with other data." when the matrix doesn't leave its arcs round
[[nodiscard]] vx2dContour<double> TransformContour(const vx2dContour<double>& contour,
                                                   const vxMatrix<double, 3, 3>& matrix);

/// Larger or smaller about the origin. With a factor of exactly 1 all numbers stay as they are.
/// @throws misc::vxException "Not implemented" when the contour holds a point that would have to move
[[nodiscard]] vx2dContour<double> ScaleContour(const vx2dContour<double>& contour, double factor);

/// Turns counter-clockwise about the origin.
void RotatePolyline(vx2dPolyLine<double>& polyLine, double degrees) noexcept;

} // namespace cadcam
