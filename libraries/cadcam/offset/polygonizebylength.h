#pragma once

#include <cadcam/curves/vx2dContour.h>

namespace cadcam::vx2dContourOffsetterImpl
{

/// Replaces many tiny curves by fewer lines that are longer than the length. Both ends of the contour stay. One that is
/// no longer itself comes back as a copy, and of one that stays so close to its start and ends there, nothing is left.
/// @throws misc::vxException "...::PolygonizeByLength: ..." "Contour must not be empty.", "Contour must be continuous."
/// or "Geometry must be shorter than threshold"
[[nodiscard]] vx2dContour<double> PolygonizeByLength(const vx2dContour<double>& contour, double length);

} // namespace cadcam::vx2dContourOffsetterImpl
