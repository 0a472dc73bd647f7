#pragma once

#include <cadcam/curves/vx2dContour.h>

#include <vector>

namespace cadcam
{

/// Gives contours of lines the arcs back that the lines were made from: where several of them run along an arc of the
/// sources, a piece of it takes their place. What comes back passes through the same points, up to the first and the
/// last line of an arc, which may stay.
/// @param tolerance how far the lines may run from their arcs, as it was given to PolygonizeContours
/// @throws misc::vxException "Not implemented" for a contour that goes on with anything but lines and arcs
[[nodiscard]] std::vector<vx2dContour<double>> RestoreArcs(const std::vector<vx2dContour<double>>& contours,
                                                           const std::vector<vx2dContour<double>>& sources,
                                                           double tolerance);

} // namespace cadcam
