#pragma once

#include <cadcam/offset/vx2dContourOffsetGraph.h>

/// On which side of the edges of a graph its region lies.
namespace cadcam
{

/// Tells each edge.
/// @param leaving the edges at each vertex
/// @param tree of the edges; what follows them is ignored
void FindRegion(std::vector<vx2dContourOffsetGraph::Edge>& edges,
                const std::vector<std::vector<vx2dContourOffsetGraph::Leaving>>& leaving, const BoxTree& tree);

/// The point must lie on no edge.
[[nodiscard]] bool IsInRegion(const vxTPoint2d<double>& point, const vx2dContourOffsetGraph& graph);

} // namespace cadcam
