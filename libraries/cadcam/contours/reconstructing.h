#pragma once

#include <cadcam/curves/vx2dContour.h>

namespace cadcam
{

/// Lets the elements meet half way between the ends that they had, bit for bit. Arcs that can't move there get short
/// lines.
/// @param tolerance how far the contour's own ends may be apart for them to be joined, too
/// @throws vxcadcamException NoContourEnds for a contour without elements, and as ReconstructGeometry
[[nodiscard]] vx2dContour<double> ReconstructContour(const vx2dContour<double>& contour, double tolerance);

} // namespace cadcam
