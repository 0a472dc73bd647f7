#include <cadcam/offset/istooclose.h>

#include <cadcam/curves/kindofcurve.h>
#include <cadcam/curves/measuring/vxMinSquaredDistance.h>

namespace cadcam
{
namespace
{

using Edge = vx2dContourOffsetGraph::Edge;
using Point = vxTPoint2d<double>;

bool IsEdgeTooClose(const vx2dContourOffsetGraph& graph, const Point& point, const OffsetPiece& piece, const Edge& edge,
                    double distance, double rounding)
{
    if (piece.junctionVertex != edge.from && piece.junctionVertex != edge.to)
        return vxMinSquaredDistance::Calculate(point, *edge.geometry).squaredDistance <=
               (distance + rounding) * (distance + rounding);

    // An edge that leaves the vertex of the arc leads away from the point. Only an arc may come back, and it is nearest
    // at its other end then.
    const Point& otherEnd = graph.GetVertices()[piece.junctionVertex == edge.from ? edge.to : edge.from];
    return vxGeometryUtils::IsArc(*edge.geometry) && GetLength(point - otherEnd) < distance - rounding;
}

} // namespace

bool IsTooClose(const vx2dContourOffsetGraph& graph, const Point& point, const OffsetPiece& piece, double distance,
                double rounding)
{
    return graph.GetTree().AnyNear(
        point,
        distance + rounding,
        [&](std::size_t index)
        {
            if (index >= graph.GetEdges().size())
                return graph.GetSinglePoints()[index - graph.GetEdges().size()] != piece.junctionVertex;
            return index != piece.generator &&
                   IsEdgeTooClose(graph, point, piece, graph.GetEdges()[index], distance, rounding);
        });
}

} // namespace cadcam
