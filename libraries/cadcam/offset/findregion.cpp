/*
 * Decides by counting ray crossings on which side of each edge the region lies. Find takes the
 * edges from longest to shortest, locates the region beside one that is still unknown and spreads
 * the answer along the edges that follow it, so few rays are needed where chains are long. Both
 * steps write the sides straight into the caller's edges, while isKnown tells which of them are
 * settled. IsInRegion uses the same count for a free point.
 */
#include <cadcam/offset/findregion.h>

#include <cadcam/curves/measuring/vx2dGeometryTangentCalc.h>
#include <cadcam/curves/measuring/vxGeometryEvaluator.h>
#include <cadcam/curves/meeting/rayintersections.h>

#include <algorithm>
#include <functional>
#include <numeric>
#include <utility>

namespace cadcam
{
namespace
{

using Edge = vx2dContourOffsetGraph::Edge;
using Leaving = vx2dContourOffsetGraph::Leaving;
using Point = vxTPoint2d<double>;

/// Of the boundary, by a ray from the point.
std::size_t CountCrossings(const Point& point, const std::vector<Edge>& edges, const BoxTree& tree, const Edge* ignored)
{
    // The tree only preselects by box; the checker decides about the crossing. Positions in the
    // tree must match those in the edges, and higher ones stand for something else.
    RightRayIntersectionChecker checker(point, 0);
    for (const std::size_t index : tree.Find(checker.GetQueryBox()))
        if (index < edges.size() && edges[index].isBoundary && &edges[index] != ignored)
            checker.Visit(*edges[index].geometry);
    return checker.GetCrossings();
}

// Holds only references, so the edges, their vertices and the tree must outlive it.
class RegionFinder
{
public:
    RegionFinder(std::vector<Edge>& edges, const std::vector<std::vector<Leaving>>& leaving, const BoxTree& tree)
        : m_edges(edges), m_leaving(leaving), m_tree(tree)
    {
    }

    /// Edges that follow each other have the region on the same side, so only one of them must be located: the longest,
    /// in whose middle rounding matters least.
    void Find()
    {
        std::vector<double> lengths;
        lengths.reserve(m_edges.size());
        for (const Edge& edge : m_edges)
            lengths.push_back(edge.geometry->GetLength());
        std::vector<std::size_t> order(m_edges.size());
        std::iota(order.begin(), order.end(), std::size_t(0));
        // Stable, so that edges of equal length keep their order and the result is the same each
        // time.
        std::ranges::stable_sort(order, std::greater(), [&](std::size_t edge) { return lengths[edge]; });

        std::vector<bool> isKnown(m_edges.size());
        for (const std::size_t edge : order)
        {
            if (isKnown[edge])
                continue;
            LocateRegionBeside(m_edges[edge]);
            // Must be set before spreading: an edge that begins and ends at the same vertex meets
            // itself there and is skipped only because it is known.
            isKnown[edge] = true;
            SpreadRegion(edge, isKnown);
        }
    }

private:
    void LocateRegionBeside(Edge& edge) const
    {
        const Point middle = vxGeometryEvaluator::GetPointFromParameter(*edge.geometry, 0.5);
        const Point direction = vx2dGeometryTangentCalc::GetDirection(*edge.geometry, 0.5);
        const bool isRayOnRight =
            direction.y > 0 || (direction.y == 0 && direction.x > 0); // it runs just below the point
        // The edge itself is left out because the point lies on it. An odd count means that the
        // region lies on the side where the ray sets out.
        const bool isRegionAlongRay = CountCrossings(middle, m_edges, m_tree, &edge) % 2 == 1;
        // A boundary edge separates region from outside, so its sides differ; another edge has the
        // same on both. For the right edge of a square that runs upwards, the ray goes right and
        // crosses nothing, so the region is on the left.
        const bool isRegionBehind = isRegionAlongRay != edge.isBoundary;
        edge.isRegionOnRight = isRayOnRight ? isRegionAlongRay : isRegionBehind;
        edge.isRegionOnLeft = isRayOnRight ? isRegionBehind : isRegionAlongRay;
    }

    void SpreadRegion(std::size_t firstEdge, std::vector<bool>& isKnown)
    {
        // An explicit stack instead of recursion, so that long chains don't deepen the call stack.
        std::vector<std::size_t> reached = {firstEdge};
        while (!reached.empty())
        {
            const Edge& edge = m_edges[reached.back()];
            const std::size_t known = reached.back();
            reached.pop_back();
            for (const std::size_t vertex : {edge.from, edge.to})
            {
                const std::vector<Leaving>& leaving = m_leaving[vertex];
                // With one edge nothing follows, and with three or more the sides can't be handed
                // on from one to the next without knowing their order.
                if (leaving.size() != 2)
                    continue;
                const auto& [own, next] =
                    leaving[0].edge == known ? std::pair(leaving[0], leaving[1]) : std::pair(leaving[1], leaving[0]);
                Edge& other = m_edges[next.edge];
                // Sides carry over only between edges of the same sort, since a boundary edge has
                // different sides and another one equal sides.
                if (isKnown[next.edge] || other.isBoundary != edge.isBoundary)
                    continue;
                // One edge ends at the vertex and the other begins there, so left stays left. If
                // both begin or both end there, they run against each other and the sides are
                // swapped.
                const bool runsOn = own.isFromStart != next.isFromStart;
                other.isRegionOnLeft = runsOn ? edge.isRegionOnLeft : edge.isRegionOnRight;
                other.isRegionOnRight = runsOn ? edge.isRegionOnRight : edge.isRegionOnLeft;
                isKnown[next.edge] = true;
                reached.push_back(next.edge);
            }
        }
    }

    std::vector<Edge>& m_edges;
    const std::vector<std::vector<Leaving>>& m_leaving;
    const BoxTree& m_tree;
};

} // namespace

void FindRegion(std::vector<Edge>& edges, const std::vector<std::vector<Leaving>>& leaving, const BoxTree& tree)
{
    RegionFinder(edges, leaving, tree).Find();
}

// An odd number of boundary crossings means inside. No edge is left out here, which is why the
// point must not lie on one.
bool IsInRegion(const Point& point, const vx2dContourOffsetGraph& graph)
{
    return CountCrossings(point, graph.GetEdges(), graph.GetTree(), nullptr) % 2 == 1;
}

} // namespace cadcam
