#pragma once

#include <cadcam/offset/vx2dContourOffsetGraph.h>

#include <vector>

/// Finds the parts of moved edges that belong to the new boundary.
namespace cadcam
{

/// Two pieces lie on each other only where the distances from two sides meet, and there nothing is left between them.
/// @param tolerance how far apart such pieces may be
/// @param shortest overlaps at the ends that are no longer than this stay: rounding leads neighbours past each other
[[nodiscard]] std::vector<OffsetPiece> RemoveOverlaps(std::vector<OffsetPiece> pieces, double tolerance,
                                                      double shortest);

/// Cuts the pieces where they meet, and keeps what is no closer to the old boundary than the distance.
/// @param rounding how far the distance of a point may be off
/// @param tolerance how far apart the boxes of pieces may be that meet
[[nodiscard]] std::vector<boost::shared_ptr<vx2dGeometry<double>>> TrimPieces(const std::vector<OffsetPiece>& pieces,
                                                                              const vx2dContourOffsetGraph& graph,
                                                                              double distance, double rounding,
                                                                              double tolerance);

} // namespace cadcam
