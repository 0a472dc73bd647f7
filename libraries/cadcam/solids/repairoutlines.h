#pragma once

#include <cadcam/curves/vx2dContour.h>

#include <vector>

namespace cadcam
{

/// Closed outlines, as an extruded solid needs them, from ones with gaps. Outlines that join are kept as they are, and
/// a line closes them where they end beside their start. Ones of which nothing longer than the gaps is left are
/// dropped.
/// @throws misc::vxException "The contour is invalid, repairing it failed!"
[[nodiscard]] std::vector<vx2dContour<double>> RepairOutlines(const std::vector<vx2dContour<double>>& outlines,
                                                              double gapTolerance);

} // namespace cadcam
