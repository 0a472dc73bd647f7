#pragma once

#include <cadcam/curves/vx2dContour.h>

/// Lines and arcs that nearly join are made to do so exactly.
namespace cadcam
{

/// The line or arc with other end points. An arc keeps running through its middle point; when both ends are the same it
/// becomes a full circle, and when it hardly bends, a line.
/// @throws misc::vxException "Not implemented" for other kinds, and as CreateArcThroughThreePoints
[[nodiscard]] misc::vxAutoPointer<vx2dGeometry<double>>
ReconstructGeometry(const vx2dGeometry<double>& curve, const vxTPoint2d<double>& start, const vxTPoint2d<double>& end);

/// Lets the elements meet half way between the ends that they had, bit for bit.
/// @param tolerance how far the contour's own ends may be apart for them to be joined, too
/// @throws vxcadcamException 2229 for a contour without elements, and as ReconstructGeometry
[[nodiscard]] vx2dContour<double> ReconstructContour(const vx2dContour<double>& contour, double tolerance);

} // namespace cadcam
