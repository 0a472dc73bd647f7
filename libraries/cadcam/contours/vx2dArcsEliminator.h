#pragma once

#include <cadcam/curves/vx2dContour.h>

/// Encloses arcs with lines instead of following them.
namespace cadcam::vx2dArcsEliminator
{

constexpr double NoLimit = 1e308;

/// What becomes of an arc whose tangents meet further from its ends than the limit, or never.
enum class DistantCorner
{
    Rounded, ///< the tangents end at the limit, and another arc joins them
    ArcKept
};

/// Lines that touch an arc at its ends take its place; one that turns further than a half circle is cut in three first.
/// Lines stay, points don't. No other contours stay inside.
/// @param extensionLimit the longest tangent, above 0
/// @throws misc::vxException "Parallel lines with no extension limit found" for a half circle without a limit,
/// vxcadcamException NullVector for an arc without radius
[[nodiscard]] vx2dContour<double> Eliminate(const vx2dContour<double>& contour, double extensionLimit,
                                            DistantCorner distantCorner);

} // namespace cadcam::vx2dArcsEliminator
