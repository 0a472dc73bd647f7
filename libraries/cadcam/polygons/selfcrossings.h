#pragma once

#include <cadcam/values/vxTPoint2d.h>

#include <vector>

/// Outlines that cross or touch themselves. They are closed: the last point is the first one.
namespace cadcam
{

/// Where edges of the outline cross each other, up to rounding. Corners that lie on an edge don't count.
[[nodiscard]] std::vector<vxTPoint2d<double>> GetSelfCrossings(const std::vector<vxTPoint2d<double>>& outline);

/// Takes the outline apart wherever it comes back to one of its corners. What only leads there and back is left out.
[[nodiscard]] std::vector<std::vector<vxTPoint2d<double>>>
SplitIntoLoops(const std::vector<vxTPoint2d<double>>& outline);

} // namespace cadcam
