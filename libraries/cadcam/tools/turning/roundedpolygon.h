#pragma once

#include <cadcam/curves/vx2dContour.h>

#include <span>

namespace cadcam
{

/// A closed outline through the corners, with arcs of this radius in their place; a radius up to 1e-12 leaves them
/// sharp. Whether the arcs have room is up to the caller: else the outline crosses itself.
/// @param corners corners in the same place count as one; the first may come again at the end
/// @throws misc::vxException "...: Unexpected arc found." for a round corner that doesn't turn, or turns right back;
/// vxcadcamException CantClosePolyLine for corners that are all in one place
[[nodiscard]] vx2dContour<double> MakeRoundedPolygon(std::span<const vxTPoint2d<double>> corners, double radius);

} // namespace cadcam
