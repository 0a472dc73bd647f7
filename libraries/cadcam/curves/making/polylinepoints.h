#pragma once

#include <cadcam/curves/vx2dPolyLine.h>

#include <cstddef>

/// Changes to the points of polylines.
namespace cadcam
{

/// Lets a closed polyline begin at another of its points.
/// @throws vxcadcamException EmptyContour for a polyline without points, misc::vxException "...: Can't cycle begin
/// point on open polyline." and "...: Invalid input iterator" when there is no such point
void SetBegin(vx2dPolyLine<double>& polyLine, std::size_t index);

/// Leaves out points that are closer than the distance to the one kept before. The last point always stays; one that is
/// too close to it makes room.
[[nodiscard]] vx2dPolyLine<double> ThinPolyline(const vx2dPolyLine<double>& polyLine, double distance);

} // namespace cadcam
