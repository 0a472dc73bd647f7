#pragma once

#include <cadcam/curves/vx2dContour.h>
#include <cadcam/curves/vx2dPolyLine.h>

#include <vector>

/// Offsets polylines that needn't be closed: every line is moved sideways, arcs join them where the corner opens, and
/// what then lies closer to any of the polylines than the distance is cut away. Closed ones fare better with
/// OffsetPolylines, whose result joins exactly.
namespace cadcam::vx2dPolygonOffseter
{

/// The side as seen in the direction of the polylines.
enum class Side
{
    Left,
    Right
};

/// What becomes of moved lines that cross each other.
enum class LineCrossovers
{
    Kept, ///< not available yet
    Trimmed
};

/// What is left, in the order and direction of the polylines. Pieces that meet do so but for rounding; those of
/// different polylines follow each other in one contour. Up to a distance of 1e-12 the result is the lines themselves.
/// @throws vxcadcamException LineCrossoversKept unless they are trimmed, NegativeOffset for a negative distance or
/// none, NoContourEnds for a polyline without points
[[nodiscard]] vx2dContour<double> GenerateOffset(const std::vector<vx2dPolyLine<double>>& polyLines, double distance,
                                                 Side side, LineCrossovers crossovers = LineCrossovers::Trimmed);

} // namespace cadcam::vx2dPolygonOffseter
