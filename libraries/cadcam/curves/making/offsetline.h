#pragma once

#include <cadcam/curves/vx2dLine.h>

namespace cadcam
{

/// The line with its ends moved sideways: to the left of its direction, to the right for a negative distance.
/// @throws vxcadcamException NullVector when the line has no length
[[nodiscard]] vx2dLine<double> OffsetLine(const vx2dLine<double>& line, double startDistance, double endDistance);

} // namespace cadcam
