#pragma once

#include <cadcam/curves/vx2dContour.h>

namespace cadcam
{

/// Lines alone: one from each point to the next, none for a single point, which the constructor of vx2dContour would
/// keep.
[[nodiscard]] inline vx2dContour<double> ToContour(const vx2dPolyLine<double>& polyLine)
{
    return polyLine.GetPoints().size() < 2 ? vx2dContour<double>() : vx2dContour<double>(polyLine);
}

namespace vx2dContourUtils
{

/// Copies of the lines, arcs and points that the curve consists of, in one contour without others inside. Polylines
/// become lines; of one with a single point nothing stays.
[[nodiscard]] vx2dContour<double> FlattenContour(const vx2dGeometry<double>& curve);

} // namespace vx2dContourUtils
} // namespace cadcam
