#pragma once

#include <cadcam/curves/vx2dContour.h>
#include <cadcam/values/BoxTree.h>

#include <boost/shared_ptr.hpp>

#include <cstddef>
#include <vector>

namespace cadcam
{

/// The boundary of a region, cut into edges that meet only at their ends.
class vx2dContourOffsetGraph
{
public:
    using Point = vxTPoint2d<double>;

    /// Lines, or arcs of no more than a quarter turn.
    struct Edge
    {
        std::size_t from; ///< the vertex where it starts
        std::size_t to;
        boost::shared_ptr<vx2dGeometry<double>> geometry;
        bool isBoundary = true; ///< else the region lies on both sides, or on none
        bool isRegionOnLeft = false;
        bool isRegionOnRight = false;
    };

    /// An edge as seen from one of its ends.
    struct Leaving
    {
        std::size_t edge;
        bool isFromStart;
    };

    /// @param tolerance how close ends and crossings must be to become one vertex
    /// @throws misc::vxException "...: Graph vertex has only out edges or only in edges.", and as
    /// vxSplitGeometries::Split
    vx2dContourOffsetGraph(const std::vector<vx2dContour<double>>& contours, double tolerance);

    /// The vertices are sorted by y and then by x.
    [[nodiscard]] const std::vector<Point>& GetVertices() const noexcept { return m_vertices; }
    [[nodiscard]] const std::vector<Edge>& GetEdges() const noexcept { return m_edges; }

    /// The edges that meet at the vertex; none at a single point.
    [[nodiscard]] const std::vector<Leaving>& GetLeaving(std::size_t vertex) const { return m_leaving[vertex]; }
    [[nodiscard]] const std::vector<std::size_t>& GetSinglePoints() const noexcept { return m_singlePoints; }

    /// Of the edges, then of the single points.
    [[nodiscard]] const BoxTree& GetTree() const noexcept { return m_tree; }

    [[nodiscard]] bool IsRegionOnLeft(const Leaving& leaving) const;

private:
    void AddEdge(const boost::shared_ptr<vx2dGeometry<double>>& curve);
    void BuildTree();
    void ValidateVerticesDegrees() const;
    [[nodiscard]] std::size_t GetPointIdx(const Point& point) const;

    std::vector<Point> m_vertices;
    std::vector<Edge> m_edges;
    std::vector<std::vector<Leaving>> m_leaving; ///< for each vertex
    std::vector<std::size_t> m_singlePoints;     ///< vertices without edges
    BoxTree m_tree;
};

} // namespace cadcam
