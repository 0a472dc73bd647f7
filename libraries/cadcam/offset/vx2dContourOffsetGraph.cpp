/*
 * Builds a graph from contours in which each edge knows on which side the region lies. The
 * constructor depends on its order: the split yields sorted vertices, AddEdge looks its ends up
 * among them, and the tree and FindRegion need the complete edges. ValidateVerticesDegrees comes
 * last because it reads the sides of the region. Edges and vertices refer to each other by index,
 * so neither list may be reordered afterwards.
 */
#include <cadcam/offset/vx2dContourOffsetGraph.h>

#include <cadcam/contours/vxSplitGeometries.h>
#include <cadcam/curves/copyelements.h>
#include <cadcam/errors/raising.h>
#include <cadcam/offset/findregion.h>
#include <cadcam/offset/istwingeometry.h>

#include <algorithm>
#include <utility>

namespace cadcam
{
namespace
{

using CurvePointer = boost::shared_ptr<vx2dGeometry<double>>;

/// The class has been a template, and its errors still say so.
[[noreturn]] void Throw(std::u16string_view operation, std::u16string_view message)
{
    ThrowAt(u"cadcam::vx2dContourOffsetGraph<double,class boost::shared_ptr>::" + std::u16string(operation), message);
}

} // namespace

vx2dContourOffsetGraph::vx2dContourOffsetGraph(const std::vector<vx2dContour<double>>& contours, double tolerance)
{
    vxSplitGeometries::Pieces pieces = vxSplitGeometries::Split(GetSharedElementCopies(contours), tolerance);
    m_vertices = std::move(pieces.points);
    // AddEdge indexes this list by vertex, so it must have its full size first.
    m_leaving.resize(m_vertices.size());
    for (const CurvePointer& piece : pieces.curves)
        AddEdge(piece);
    // An edge that is no longer boundary keeps its entries, so its ends are not single points.
    // Only vertices that got no edge at all are.
    for (std::size_t vertex = 0; vertex < m_vertices.size(); ++vertex)
        if (m_leaving[vertex].empty())
            m_singlePoints.push_back(vertex);
    BuildTree();
    FindRegion(m_edges, m_leaving, m_tree);
    ValidateVerticesDegrees();
}

/// What lies on an edge that is there already takes turns at making it a part of the boundary and not.
void vx2dContourOffsetGraph::AddEdge(const CurvePointer& curve)
{
    const std::size_t from = GetPointIdx(curve->GetStartPoint());
    const std::size_t to = GetPointIdx(curve->GetEndPoint());
    // A curve whose ends fall into one vertex becomes no edge; the vertex may end up as a single
    // point.
    if (from == to)
        return;

    // Twins may run in opposite directions. The comparison needs both running the same way, so an
    // edge that ends at this vertex is compared with the reversed copy.
    const CurvePointer reversed = CopyGeometry<boost::shared_ptr>(*curve);
    reversed->Reverse();
    for (const Leaving& leaving : m_leaving[from])
    {
        Edge& edge = m_edges[leaving.edge];
        const std::size_t end = leaving.isFromStart ? edge.to : edge.from;
        if (end == to && IsTwinGeometry(*edge.geometry, leaving.isFromStart ? *curve : *reversed))
        {
            // With three equal curves the flag goes from true to false and back to true, which
            // matches the rule of the odd number.
            edge.isBoundary = !edge.isBoundary;
            return;
        }
    }
    // Both entries take the index that the new edge gets, so they have to come before it is
    // appended.
    m_leaving[from].push_back({m_edges.size(), true});
    m_leaving[to].push_back({m_edges.size(), false});
    m_edges.push_back({from, to, curve});
}

std::size_t vx2dContourOffsetGraph::GetPointIdx(const Point& point) const
{
    const auto getKey = [](const Point& vertex) { return std::pair(vertex.y, vertex.x); };
    // The binary search relies on the order by y and then x. There is no tolerance: a point that
    // differs from its vertex in the last digit throws.
    const auto found = std::ranges::lower_bound(m_vertices, getKey(point), {}, getKey);
    if (found == m_vertices.end() || *found != point)
        Throw(u"GetPointIdx", u"Unknown point provided");
    return static_cast<std::size_t>(found - m_vertices.begin());
}

void vx2dContourOffsetGraph::BuildTree()
{
    std::vector<BoxTree::Box> boxes;
    boxes.reserve(m_edges.size() + m_singlePoints.size());
    for (const Edge& edge : m_edges)
        boxes.push_back(edge.geometry->GetBoundingBox());
    // A single point enters as a box without extent. After 5 edges, index 6 in the tree means the
    // second single point.
    for (const std::size_t vertex : m_singlePoints)
        boxes.push_back({m_vertices[vertex], m_vertices[vertex]});
    m_tree = BoxTree(boxes);
}

void vx2dContourOffsetGraph::ValidateVerticesDegrees() const
{
    for (const std::vector<Leaving>& leaving : m_leaving)
    {
        const auto isBoundary = [this](const Leaving& one) { return m_edges[one.edge].isBoundary; };
        const auto isOut = [&](const Leaving& one) { return isBoundary(one) && IsRegionOnLeft(one); };
        const auto isIn = [&](const Leaving& one) { return isBoundary(one) && !IsRegionOnLeft(one); };
        // Walking with the region on the left, a boundary that enters a vertex must also leave it.
        // Vertices with neither kind pass, single points among them.
        if (std::ranges::any_of(leaving, isOut) != std::ranges::any_of(leaving, isIn))
            Throw(u"ValidateVerticesDegrees", u"Graph vertex has only out edges or only in edges.");
    }
}

bool vx2dContourOffsetGraph::IsRegionOnLeft(const Leaving& leaving) const
{
    const Edge& edge = m_edges[leaving.edge];
    // Seen from its end the edge runs backwards, so its right side is on the left.
    return leaving.isFromStart ? edge.isRegionOnLeft : edge.isRegionOnRight;
}

} // namespace cadcam
