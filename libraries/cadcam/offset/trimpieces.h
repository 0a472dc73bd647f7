#pragma once

#include <cadcam/offset/OffsetTolerances.h>
#include <cadcam/offset/moveboundary.h>

#include <vector>

/// Finds the parts of moved edges that belong to the new boundary.
namespace cadcam
{

/// Two pieces lie on each other only where the distances from two sides meet, and there nothing is left between them.
/// Short overlaps at their ends stay: rounding leads neighbours past each other.
[[nodiscard]] std::vector<OffsetPiece> RemoveOverlaps(const std::vector<OffsetPiece>& pieces,
                                                      const OffsetTolerances& tolerances);

/// Cuts the pieces where they meet, and keeps what is no closer to the old boundary than the distance.
[[nodiscard]] std::vector<boost::shared_ptr<vx2dGeometry<double>>> TrimPieces(const std::vector<OffsetPiece>& pieces,
                                                                              const vx2dContourOffsetGraph& graph,
                                                                              double distance,
                                                                              const OffsetTolerances& tolerances);

} // namespace cadcam
