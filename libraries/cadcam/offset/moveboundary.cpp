/*
 * Makes the pieces from which a moved boundary can be put together: copies of edges beside them,
 * and arcs around vertices. A negative distance goes into the region, a positive one out of it,
 * and only the sides facing that way get a piece. Each piece runs so that the moved region is on
 * its left, and carries the edge or vertex it comes from, which IsTooClose needs to leave its own
 * origin out. Pieces may still cross or lie too near to other parts of the boundary.
 */
#include <cadcam/offset/moveboundary.h>

#include <cadcam/curves/kindofcurve.h>
#include <cadcam/curves/measuring/vx2dGeometryTangentCalc.h>
#include <cadcam/offset/findregion.h>
#include <cadcam/values/tolerances.h>
#include <cadcam/values/vectors.h>

#include <misc/numbers/angles.h>

#include <algorithm>
#include <cmath>
#include <limits>
#include <memory>

namespace cadcam
{
namespace
{

using Arc = vx2dArc<double>;
using Curve = vx2dGeometry<double>;
using CurvePointer = boost::shared_ptr<Curve>;
using Edge = vx2dContourOffsetGraph::Edge;
using Leaving = vx2dContourOffsetGraph::Leaving;
using Line = vx2dLine<double>;
using Point = vxTPoint2d<double>;

// Where the copy of an edge begins or ends: beside the vertex, or earlier, where it meets the copy
// of the neighbouring line.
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

Point TurnLeft(const Point& vector) noexcept
{
    return {-vector.y, vector.x};
}

// Left and right are meant in the running direction for an edge, but as seen from the vertex for a
// Leaving. At the end of an edge the two are therefore opposite.
class BoundaryMover
{
public:
    BoundaryMover(const vx2dContourOffsetGraph& graph, double distance) : m_graph(graph), m_distance(distance) {}

    [[nodiscard]] std::vector<OffsetPiece> GetOffsetEdges() const
    {
        // An edge can get two copies, for example one inside the region that is no boundary, when
        // the distance is negative.
        const bool goesIntoRegion = m_distance < 0;
        std::vector<OffsetPiece> pieces;
        for (std::size_t edge = 0; edge < m_graph.GetEdges().size(); ++edge)
        {
            if (m_graph.GetEdges()[edge].isRegionOnLeft == goesIntoRegion)
                AppendOffsetEdge(pieces, edge, true);
            if (m_graph.GetEdges()[edge].isRegionOnRight == goesIntoRegion)
                AppendOffsetEdge(pieces, edge, false);
        }
        return pieces;
    }

    [[nodiscard]] std::vector<OffsetPiece> GetOffsetJunctionArcs() const
    {
        std::vector<OffsetPiece> pieces;
        // A vertex without edges is a single point, around which there is a whole circle instead
        // of an arc between neighbours.
        for (std::size_t vertex = 0; vertex < m_graph.GetVertices().size(); ++vertex)
            if (m_graph.GetLeaving(vertex).empty())
                AppendCircle(pieces, vertex);
            else
                AppendJunctionArc(pieces, vertex);
        return pieces;
    }

private:
    [[nodiscard]] Point GetLeavingDirection(const Leaving& leaving) const
    {
        const Curve& curve = *m_graph.GetEdges()[leaving.edge].geometry;
        const Point direction =
            GetNormalized(vx2dGeometryTangentCalc::GetDirection(curve, leaving.isFromStart ? 0 : 1));
        // Turned round at the end of the curve, so that the direction points away from the vertex
        // in both cases.
        return leaving.isFromStart ? direction : -direction;
    }

    /// Beside the end of an edge. Whatever begins or ends there takes the point from here, so that it fits bit for bit.
    [[nodiscard]] Point GetOffsetPoint(const Leaving& leaving, bool isLeft) const
    {
        const Edge& edge = m_graph.GetEdges()[leaving.edge];
        const Point& vertex = m_graph.GetVertices()[leaving.isFromStart ? edge.from : edge.to];
        const Point left = std::abs(m_distance) * TurnLeft(GetLeavingDirection(leaving));
        return isLeft ? vertex + left : vertex - left;
    }

    /// Where two lines leave less than half a turn between them, their copies cross and needn't go on. That is all
    /// there is to do at most corners of a polygon, and spares the copies of short edges from crossing dozens of
    /// others.
    [[nodiscard]] OffsetEnd GetOffsetEnd(const Leaving& leaving, bool isLeft) const
    {
        const OffsetEnd whole{GetOffsetPoint(leaving, isLeft), 0};
        const Edge& edge = m_graph.GetEdges()[leaving.edge];
        const std::size_t vertex = leaving.isFromStart ? edge.from : edge.to;
        const std::vector<Leaving>& neighbours = m_graph.GetLeaving(vertex);
        // With more edges the neighbour on this side isn't known here, and with one there is none.
        if (neighbours.size() != 2)
            return whole;
        const Leaving& other = neighbours[neighbours[0].edge == leaving.edge ? 1 : 0];
        const Curve& otherLine = *m_graph.GetEdges()[other.edge].geometry;
        if (!vxGeometryUtils::IsLine(*edge.geometry) || !vxGeometryUtils::IsLine(otherLine))
            return whole;

        const Point direction = GetLeavingDirection(leaving);
        const Point otherDirection = GetLeavingDirection(other);
        const double sine = isLeft ? Cross(direction, otherDirection) : Cross(otherDirection, direction);
        // With t as the angle between the lines, the cut is distance * sin t / (1 - cos t). At a
        // right angle and a distance of 2 both values are 2, and for directions (1, 0) and (0, 1)
        // the corner is 2 * (1, 1) from the vertex. The other line calculates the same corner from
        // its side.
        const double toCorner = std::abs(m_distance) / (1 - Dot(direction, otherDirection));
        const double cutOff = sine * toCorner;
        // Written as a negation so that a cut that is not a number, as for lines that lie on each
        // other, also leaves the copy whole. Beyond half a turn the sine is negative, and a
        // junction arc fills the gap instead.
        if (!(cutOff > 0 && cutOff < std::min(edge.geometry->GetLength(), otherLine.GetLength())))
            return whole;
        const Point inwards = TurnLeft(isLeft ? direction - otherDirection : otherDirection - direction);
        return {m_graph.GetVertices()[vertex] + toCorner * inwards, cutOff};
    }

    void AppendOffsetEdge(std::vector<OffsetPiece>& pieces, std::size_t edge, bool isLeft) const
    {
        const auto [start, cutOffStart] = GetOffsetEnd({edge, true}, isLeft);
        // The side is swapped because this end is seen from its vertex, against the direction of
        // the edge.
        const auto [end, cutOffEnd] = GetOffsetEnd({edge, false}, !isLeft);
        // The cuts have used up the edge. In a square with sides of 10 moved inwards by 6, each
        // end loses 6, and 12 is more than there is.
        if (start == end || cutOffStart + cutOffEnd >= m_graph.GetEdges()[edge].geometry->GetLength())
            return;
        const auto moved = VisitGeometry(
            *m_graph.GetEdges()[edge].geometry,
            [&](const Line&) -> CurvePointer { return std::make_unique<Line>(start, end); },
            [&](const Arc& arc) -> CurvePointer
            {
                // The centre of a clockwise arc is on its right, that of the other on its left. A
                // radius of 5 moved 7 towards the centre would be -2, so there is no copy.
                const bool isTowardsCentre = arc.IsClockwise() != isLeft;
                const double radius = arc.GetRadius() + (isTowardsCentre ? -1 : 1) * std::abs(m_distance);
                if (radius <= Rounding)
                    return {};
                return std::make_unique<Arc>(
                    arc.GetCenter(), radius, arc.GetStartAngle(), arc.GetSweepAngle(), start, end);
            });
        if (!moved)
            return;
        // A copy on the left of the edge has the moved region on its right when the distance is
        // positive, as has one on the right when it is negative. Both are reversed.
        if (isLeft == (m_distance > 0))
            moved->Reverse();
        pieces.push_back({.geometry = moved, .generator = edge});
    }

    void AppendCircle(std::vector<OffsetPiece>& pieces, std::size_t vertex) const
    {
        const Point& centre = m_graph.GetVertices()[vertex];
        // Growing matters only for points outside the region, shrinking only for points within it.
        if (IsInRegion(centre, m_graph) != (m_distance < 0))
            return;
        // Two halves, so that each arc has a start and an end apart from each other.
        for (const double startAngle : {0.0, 180.0})
        {
            const CurvePointer half = std::make_unique<Arc>(centre, std::abs(m_distance), startAngle, 180);
            if (m_distance < 0)
                half->Reverse();
            pieces.push_back({.geometry = half, .junctionVertex = vertex});
        }
    }

    /// In their order around the vertex. The circle tells it also for edges that set out side by side.
    [[nodiscard]] std::vector<Spoke> GetSpokes(std::size_t vertex) const
    {
        const std::vector<Leaving>& leaving = m_graph.GetLeaving(vertex);
        // Half the shortest distance between the ends of an edge, so that the circle stays clear
        // of the vertices at the other ends.
        double radius = std::numeric_limits<double>::max();
        for (const Leaving& one : leaving)
        {
            const Edge& edge = m_graph.GetEdges()[one.edge];
            radius = std::min(radius, GetLength(m_graph.GetVertices()[edge.from] - m_graph.GetVertices()[edge.to]) / 2);
        }

        std::vector<Spoke> spokes;
        for (const Leaving& one : leaving)
        {
            const double lean = VisitGeometry(
                *m_graph.GetEdges()[one.edge].geometry,
                [](const Line&) { return 0.0; },
                [&](const Arc& arc)
                {
                    // The angle between a tangent and a chord of length radius. On an arc of
                    // radius 1 with a circle of radius 1 it is asin(0.5), or 30 degrees.
                    const double half =
                        misc::DegreesPerRadian * std::asin(std::min(1.0, radius / (2 * arc.GetRadius())));
                    // Followed from its start, a clockwise arc bends to the right; followed back
                    // from its end, it bends to the left.
                    return arc.IsClockwise() == one.isFromStart ? -half : half;
                });
            double angle = GetAngleDeg(GetLeavingDirection(one)) + lean;
            misc::NormalizeAngle360(angle);
            spokes.push_back({one, angle, lean});
        }
        std::ranges::stable_sort(spokes, {}, &Spoke::angle);
        return spokes;
    }

    /// The new boundary runs around the vertex where two neighbouring edges leave more than half a turn between them.
    /// Only one pair can.
    void AppendJunctionArc(std::vector<OffsetPiece>& pieces, std::size_t vertex) const
    {
        const std::vector<Spoke> spokes = GetSpokes(vertex);
        for (std::size_t i = 0; i < spokes.size(); ++i)
        {
            const Spoke& spoke = spokes[i];
            const Spoke& next = spokes[(i + 1) % spokes.size()];
            // The last spoke is followed by the first one a turn later. A single edge is its own
            // neighbour with 360 degrees between, which gives half a circle around its free end.
            const double between = next.angle - spoke.angle + (i + 1 == spokes.size() ? 360 : 0);
            // Taking the leans out turns the angle between the crossings into the one between the
            // directions at the vertex. The arc begins 90 degrees after one edge and ends 90
            // before the next, so 270 degrees between them leave a sweep of 90.
            const double sweep = between - next.lean + spoke.lean - 180;
            if (sweep <= 0 || m_graph.IsRegionOnLeft(spoke.leaving) != (m_distance < 0))
                continue;
            // These are the points where whole copies of the two edges end, so that arc and copies
            // join exactly.
            const Point start = GetOffsetPoint(spoke.leaving, true);
            const Point end = GetOffsetPoint(next.leaving, false);
            if (start == end)
                continue;
            const Point& centre = m_graph.GetVertices()[vertex];
            const CurvePointer arc =
                std::make_unique<Arc>(centre, std::abs(m_distance), GetAngleDeg(start - centre), sweep, start, end);
            if (m_distance < 0)
                arc->Reverse();
            pieces.push_back({.geometry = arc, .junctionVertex = vertex});
        }
    }

    const vx2dContourOffsetGraph& m_graph;
    // The sign only chooses the side and the running direction; lengths use the absolute value.
    double m_distance;
};

} // namespace

std::vector<OffsetPiece> GetOffsetEdges(const vx2dContourOffsetGraph& graph, double distance)
{
    return BoundaryMover(graph, distance).GetOffsetEdges();
}

std::vector<OffsetPiece> GetOffsetJunctionArcs(const vx2dContourOffsetGraph& graph, double distance)
{
    return BoundaryMover(graph, distance).GetOffsetJunctionArcs();
}

} // namespace cadcam
