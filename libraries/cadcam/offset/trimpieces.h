#pragma once

#include <cadcam/offset/vx2dContourOffsetGraph.h>

#include <vector>

/// Finds the parts of moved edges that belong to the new boundary.
namespace cadcam
{

/// Two pieces lie on each other only where the distances from two sides meet, and there nothing is left between them.
[[nodiscard]] std::vector<OffsetPiece> RemoveOverlaps(std::vector<OffsetPiece> pieces, double tolerance);

/// Cuts the pieces where they meet, and keeps what is no closer to the old boundary than the distance.
/// @param rounding how far the distance of a point may be off
[[nodiscard]] std::vector<boost::shared_ptr<vx2dGeometry<double>>>
TrimPieces(const std::vector<OffsetPiece>& pieces, const vx2dContourOffsetGraph& graph, double distance,
           double rounding);

} // namespace cadcam
