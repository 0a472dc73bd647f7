#pragma once

#include <cadcam/contours/vx2dArcMerger.h>
#include <cadcam/curves/vx2dPolyLine.h>

#include <functional>

/// Leaves out corners where a line or a polyline hardly bends. Start and end stay bit for bit.
namespace cadcam::vxParallelSegmentsEliminator
{

/// A line skips as many points as lie within the tolerance of it.
/// @param reportProgress is told again and again what part of the points is done, from 0 to 1
[[nodiscard]] vx2dPolyLine<double> EliminateInPolyline(const vx2dPolyLine<double>& polyLine, double tolerance,
                                                       ClosingJoint closingJoint,
                                                       const std::function<void(double)>& reportProgress = {});

/// The same for the lines of a contour. Arcs no higher than the tolerance count as lines, others become one where they
/// lie on one circle. The result consists of lines and arcs that join exactly.
/// @param closingJoint dissolved only when the whole contour consists of lines
/// @throws misc::vxException "...: Can't eliminate non continuous contour." when the elements don't join exactly
[[nodiscard]] vx2dContour<double> Eliminate(const vx2dContour<double>& contour, double tolerance,
                                            ClosingJoint closingJoint);

} // namespace cadcam::vxParallelSegmentsEliminator
