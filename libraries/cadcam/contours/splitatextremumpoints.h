#pragma once

#include <cadcam/curves/vx2dContour.h>

#include <vector>

/// Arcs, cut where they run straight along an axis, so that each piece lies within the box of its end points.
namespace cadcam
{

/// The pieces follow the direction of the arc. No piece is shorter than the tolerance, unless the arc is.
[[nodiscard]] std::vector<vx2dArc<double>> SplitArcAtExtremumPoints(const vx2dArc<double>& arc, double tolerance);

/// A copy of the contour with its arcs cut.
/// @throws misc::vxException "Not implemented" for a contour that holds others, or polylines
[[nodiscard]] vx2dContour<double> SplitAtExtremumPoints(const vx2dContour<double>& contour, double tolerance);

/// The tolerance fits the size of the coordinates.
[[nodiscard]] vx2dContour<double> SplitAtExtremumPoints(const vx2dContour<double>& contour);

} // namespace cadcam
