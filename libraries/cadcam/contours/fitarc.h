#pragma once

#include <cadcam/curves/vx2dArc.h>

#include <optional>
#include <span>

namespace cadcam
{

/// The arc from the first to the last point that passes all others, and the lines between them, within the tolerance.
///
/// The centres of all circles through both ends lie on one line. Every point and every line between points admits some
/// stretches of it; the arc's centre lies in the middle of the first stretch that all admit.
[[nodiscard]] std::optional<vx2dArc<double>> FitArcThroughEnds(std::span<const vxTPoint2d<double>> points,
                                                               double tolerance, double maxRadius);

} // namespace cadcam
