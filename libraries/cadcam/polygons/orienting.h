#pragma once

#include <cadcam/curves/vx2dContour.h>
#include <cadcam/curves/vx2dPolyLine.h>

/// Which way closed outlines run, with the y axis up.
namespace cadcam
{

/// Positive when the polygon runs counter-clockwise, negative when it runs clockwise, 0 for fewer than two points.
/// @throws vxcadcamException OpenPolyLine for an open polyline
[[nodiscard]] double GetSignedArea(const vx2dPolyLine<double>& closedPolyLine);

/// Reverses what runs the other way. An outline without area counts as counter-clockwise.
/// @throws misc::vxException "Can't orient open contour."; vxcadcamException EmptyContour for one without points
void Orient(vx2dPolyLine<double>& closedPolyLine, bool clockwise);

/// Reversed elements are copies, as vx2dContour::Reverse makes them.
void Orient(vx2dContour<double>& closedContour, bool clockwise);

} // namespace cadcam
