#pragma once

#include <cadcam/offset/vx2dContourOffsetGraph.h>

/// Moves the edges and corners of a boundary by a distance.
namespace cadcam
{

/// A curve that may hold a part of the new boundary. The region to come lies on its left.
struct OffsetPiece
{
    static constexpr std::size_t None = static_cast<std::size_t>(-1);

    boost::shared_ptr<vx2dGeometry<double>> geometry;
    std::size_t junctionVertex = None; ///< the vertex that it is an arc around
    std::size_t generator = None;      ///< the edge that was moved
};

/// Edges for which an arc would need a negative radius are left out.
[[nodiscard]] std::vector<OffsetPiece> GetOffsetEdges(const vx2dContourOffsetGraph& graph, double distance);

/// For corners, ends of edges that lead nowhere, and single points.
[[nodiscard]] std::vector<OffsetPiece> GetOffsetJunctionArcs(const vx2dContourOffsetGraph& graph, double distance);

} // namespace cadcam
