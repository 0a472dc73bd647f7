#pragma once

#include <cadcam/curves/vx2dContour.h>
#include <cadcam/curves/vx2dPolyLine.h>

#include <vector>

/// Outlines of areas that grow by a distance, or shrink by a negative one. Up to 1e-12 either way they are copied.
namespace cadcam
{

/// @throws misc::vxException "Not implemented" for any other distance
[[nodiscard]] std::vector<vx2dContour<double>> OffsetContours(const std::vector<vx2dContour<double>>& contours,
                                                              double distance);

/// @throws misc::vxException "Not implemented" for any other distance
[[nodiscard]] std::vector<vx2dContour<double>> OffsetPolylines(const std::vector<vx2dPolyLine<double>>& polyLines,
                                                               double distance);

} // namespace cadcam
