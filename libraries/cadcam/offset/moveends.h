#pragma once

#include <cadcam/curves/vx2dContour.h>

namespace cadcam
{

/// The line or arc with other end points, bit for bit. Where they differ only by rounding, an arc keeps its centre;
/// else it keeps running through its middle, as ReconstructGeometry has it.
[[nodiscard]] vx2dContour<double>::Element MoveEnds(const vx2dGeometry<double>& curve, const vxTPoint2d<double>& start,
                                                    const vxTPoint2d<double>& end);

} // namespace cadcam
