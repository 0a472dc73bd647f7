#pragma once

#include <cadcam/curves/vx2dContour.h>
#include <cadcam/curves/vx2dPolyLine.h>

#include <vector>

/// Outlines of areas that grow by a distance, or shrink by a negative one. Up to 1e-12 either way they are copied,
/// whether they are closed or not. For all else see vx2dContourOffsetterImpl, which does the work. Half outlines, as
/// revolved tools have them, go to OffsetProfileContour instead.
namespace cadcam
{

[[nodiscard]] std::vector<vx2dContour<double>> OffsetContours(const std::vector<vx2dContour<double>>& contours,
                                                              double distance);

/// Leaves out points that lie within 1e-7 of the line between their neighbours, unless the outlines are copied.
[[nodiscard]] std::vector<vx2dContour<double>> OffsetPolylines(const std::vector<vx2dPolyLine<double>>& polyLines,
                                                               double distance);

} // namespace cadcam
