#pragma once

#include <cadcam/curves/vx2dContour.h>
#include <cadcam/values/BoxTree.h>

#include <boost/shared_ptr.hpp>

#include <cstddef>
#include <vector>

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

    /// @param tolerance how close ends and crossings must be to become one vertex
    /// @throws misc::vxException "...: Graph vertex has only out edges or only in edges.", and as
    /// vxSplitGeometries::Split
    vx2dContourOffsetGraph(const std::vector<vx2dContour<double>>& contours, double tolerance);

    /// Without those that an arc would need a negative radius for.
    [[nodiscard]] std::vector<OffsetPiece> GetOffsetEdges(double distance) const;

    /// For corners, ends of edges that lead nowhere, and single points.
    [[nodiscard]] std::vector<OffsetPiece> GetOffsetJunctionArcs(double distance) const;

    /// Whether the point, which lies on the piece, has a part of the boundary other than the one that the piece comes
    /// from as near as the distance.
    /// @param rounding how much nearer than it seems that part may be
    [[nodiscard]] bool IsTooClose(const Point& point, const OffsetPiece& piece, double distance, double rounding) const;

private:
    /// An edge as seen from one of its ends.
    struct Leaving
    {
        std::size_t edge;
        bool isFromStart;
    };

    struct OffsetEnd
    {
        Point point;
        double cutOff; ///< by how much the moved edge is shorter there
    };

    /// An edge on a small circle around its vertex, which all edges of the vertex cross once.
    struct Spoke
    {
        Leaving leaving;
        double angle; ///< where the edge crosses the circle, in degrees
        double lean;  ///< how much further to the left that is than where the edge sets out for
    };

    void AddEdge(const boost::shared_ptr<vx2dGeometry<double>>& curve);
    void FindRegion();
    void LocateRegionBeside(Edge& edge) const;
    void SpreadRegion(std::size_t firstEdge, std::vector<bool>& isKnown);
    void ValidateVerticesDegrees() const;
    void BuildTree();

    [[nodiscard]] std::size_t GetPointIdx(const Point& point) const;
    [[nodiscard]] std::size_t CountCrossings(const Point& point, const Edge* ignored) const;
    [[nodiscard]] bool IsRegionOnLeft(const Leaving& leaving) const;
    [[nodiscard]] Point GetLeavingDirection(const Leaving& leaving) const;
    [[nodiscard]] Point GetOffsetPoint(const Leaving& leaving, bool isLeft, double distance) const;
    [[nodiscard]] std::vector<Spoke> GetSpokes(std::size_t vertex) const;
    [[nodiscard]] OffsetEnd GetOffsetEnd(const Leaving& leaving, bool isLeft, double distance) const;
    void AppendOffsetEdge(std::vector<OffsetPiece>& pieces, std::size_t edge, bool isLeft, double distance) const;
    void AppendCircle(std::vector<OffsetPiece>& pieces, std::size_t vertex, double distance) const;
    void AppendJunctionArc(std::vector<OffsetPiece>& pieces, std::size_t vertex, double distance) const;
    [[nodiscard]] bool IsEdgeTooClose(const Point& point, const OffsetPiece& piece, const Edge& edge, double distance,
                                      double rounding) const;

    std::vector<Point> m_vertices; ///< by y and then by x
    std::vector<Edge> m_edges;
    std::vector<std::vector<Leaving>> m_leaving; ///< for each vertex
    std::vector<std::size_t> m_singlePoints;     ///< vertices without edges
    BoxTree m_tree;                              ///< of the edges, then of the single points
};

} // namespace cadcam
