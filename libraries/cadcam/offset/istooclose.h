#pragma once

#include <cadcam/offset/moveboundary.h>

namespace cadcam
{

/// Whether the point, which lies on the piece, has a part of the boundary other than the one that the piece comes from
/// as near as the distance.
/// @param rounding how much nearer than it seems that part may be
[[nodiscard]] bool IsTooClose(const vx2dContourOffsetGraph& graph, const vxTPoint2d<double>& point,
                              const OffsetPiece& piece, double distance, double rounding);

} // namespace cadcam
