#pragma once

#include <cadcam/curves/vx2dContour.h>

namespace cadcam::vx2dContourUtils
{

/// Copies of the lines, arcs and points that the curve consists of, in one contour without others inside. Polylines
/// become lines; of one with a single point nothing stays.
[[nodiscard]] vx2dContour<double> FlattenContour(const vx2dGeometry<double>& curve);

} // namespace cadcam::vx2dContourUtils
