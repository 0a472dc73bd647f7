#pragma once

#include <cadcam/curves/vx2dContour.h>

namespace cadcam::vx2dContourOffsetterImpl
{

/// Where neighbours in a closed loop of lines and arcs cross each other just beside their common end, shortens them so
/// far that they don't any more. They go on meeting exactly. What can't be helped stays as it is.
/// @param tolerance the first step by which they are shortened; 49 of them are the limit
void RepairLoopJunctions(vx2dContour<double>& loop, double tolerance);

} // namespace cadcam::vx2dContourOffsetterImpl
