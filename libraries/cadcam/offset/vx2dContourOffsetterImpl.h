#pragma once

#include <cadcam/curves/vx2dContour.h>

#include <vector>

/// Moves the boundary of a region by a distance.
///
/// Every edge of the boundary is moved sideways, and every corner that points the same way becomes an arc (see
/// moveboundary.h). Together these curves hold the new boundary and much besides, so they are cut wherever they
/// meet. What is left is the pieces that are nowhere closer to the old boundary than the distance (trimpieces.h), and
/// they form loops again (joinchains.h).
namespace cadcam::vx2dContourOffsetterImpl
{

/// The contours may come in any order and run either way. What lies inside an odd number of them belongs to the region,
/// so one within another is a hole. A contour without length is a single point, which grows into a circle.
///
/// The result keeps lines and arcs exact, has its region on the left (outlines run counter-clockwise, holes clockwise),
/// and no arc turns past the box of its end points. It is empty when nothing is left of the region. Only arcs that
/// hardly bend, with a height below a ten-thousandth of their length, count as lines.
/// @param distance above 0 the region grows, below 0 it shrinks; up to 1e-12, or too little for the coordinates to show
/// it, the contours come back as copies
/// @throws misc::vxException "...::ValidateInput: Doesn't support open contours." also for endless ones;
/// "...::ValidateOutput: Produces open contour by unknown mistake."; misc::vxRangeException<double> for a distance that
/// is not finite
[[nodiscard]] std::vector<vx2dContour<double>> OffsetClosedContours(const std::vector<vx2dContour<double>>& contours,
                                                                    double distance);

} // namespace cadcam::vx2dContourOffsetterImpl
