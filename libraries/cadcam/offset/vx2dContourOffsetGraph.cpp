#include <cadcam/offset/vx2dContourOffsetGraph.h>

#include <cadcam/contours/vxSplitGeometries.h>
#include <cadcam/curves/copyelements.h>
#include <cadcam/curves/kindofcurve.h>
#include <cadcam/curves/measuring/vx2dGeometryTangentCalc.h>
#include <cadcam/curves/measuring/vxGeometryEvaluator.h>
#include <cadcam/curves/measuring/vxMinSquaredDistance.h>
#include <cadcam/curves/meeting/rayintersections.h>
#include <cadcam/errors/raising.h>
#include <cadcam/offset/istwingeometry.h>
#include <cadcam/values/tolerances.h>
#include <cadcam/values/vectors.h>

#include <misc/numbers/angles.h>

#include <algorithm>
#include <cmath>
#include <functional>
#include <limits>
#include <numbers>
#include <numeric>
#include <utility>

namespace cadcam
{
namespace
{

using Arc = vx2dArc<double>;
using Curve = vx2dGeometry<double>;
using CurvePointer = boost::shared_ptr<Curve>;
using Line = vx2dLine<double>;
using Point = vxTPoint2d<double>;

/// The class has been a template, and its errors still say so.
[[noreturn]] void Throw(std::u16string_view operation, std::u16string_view message)
{
    ThrowAt(u"cadcam::vx2dContourOffsetGraph<double,class boost::shared_ptr>::" + std::u16string(operation), message);
}

Point TurnLeft(const Point& vector) noexcept
{
    return {-vector.y, vector.x};
}

} // namespace

vx2dContourOffsetGraph::vx2dContourOffsetGraph(const std::vector<vx2dContour<double>>& contours, double tolerance)
{
    vxSplitGeometries::Pieces pieces = vxSplitGeometries::Split(GetSharedElementCopies(contours), tolerance);
    m_vertices = std::move(pieces.points);
    m_leaving.resize(m_vertices.size());
    for (const CurvePointer& piece : pieces.curves)
        AddEdge(piece);
    for (std::size_t vertex = 0; vertex < m_vertices.size(); ++vertex)
        if (m_leaving[vertex].empty())
            m_singlePoints.push_back(vertex);
    BuildTree();
    FindRegion();
    ValidateVerticesDegrees();
}

/// What lies on an edge that is there already takes turns at making it a part of the boundary and not.
void vx2dContourOffsetGraph::AddEdge(const CurvePointer& curve)
{
    const std::size_t from = GetPointIdx(curve->GetStartPoint());
    const std::size_t to = GetPointIdx(curve->GetEndPoint());
    if (from == to)
        return;

    const CurvePointer reversed = CopyGeometry<boost::shared_ptr>(*curve);
    reversed->Reverse();
    for (const Leaving& leaving : m_leaving[from])
    {
        Edge& edge = m_edges[leaving.edge];
        const std::size_t end = leaving.isFromStart ? edge.to : edge.from;
        if (end == to && IsTwinGeometry(*edge.geometry, leaving.isFromStart ? *curve : *reversed))
        {
            edge.isBoundary = !edge.isBoundary;
            return;
        }
    }
    m_leaving[from].push_back({m_edges.size(), true});
    m_leaving[to].push_back({m_edges.size(), false});
    m_edges.push_back({from, to, curve});
}

std::size_t vx2dContourOffsetGraph::GetPointIdx(const Point& point) const
{
    const auto getKey = [](const Point& vertex) { return std::pair(vertex.y, vertex.x); };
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
    for (const std::size_t vertex : m_singlePoints)
        boxes.push_back({m_vertices[vertex], m_vertices[vertex]});
    m_tree = BoxTree(boxes);
}

/// Edges that follow each other have the region on the same side, so only one of them must be located: the longest, in
/// whose middle rounding matters least.
void vx2dContourOffsetGraph::FindRegion()
{
    std::vector<double> lengths;
    lengths.reserve(m_edges.size());
    for (const Edge& edge : m_edges)
        lengths.push_back(edge.geometry->GetLength());
    std::vector<std::size_t> order(m_edges.size());
    std::iota(order.begin(), order.end(), std::size_t(0));
    std::ranges::stable_sort(order, std::greater(), [&](std::size_t edge) { return lengths[edge]; });

    std::vector<bool> isKnown(m_edges.size());
    for (const std::size_t edge : order)
    {
        if (isKnown[edge])
            continue;
        LocateRegionBeside(m_edges[edge]);
        isKnown[edge] = true;
        SpreadRegion(edge, isKnown);
    }
}

void vx2dContourOffsetGraph::LocateRegionBeside(Edge& edge) const
{
    const Point middle = vxGeometryEvaluator::GetPointFromParameter(*edge.geometry, 0.5);
    const Point direction = vx2dGeometryTangentCalc::GetDirection(*edge.geometry, 0.5);
    const bool isRayOnRight = direction.y > 0 || (direction.y == 0 && direction.x > 0); // it runs just below the point
    const bool isRegionAlongRay = CountCrossings(middle, &edge) % 2 == 1;
    const bool isRegionBehind = isRegionAlongRay != edge.isBoundary;
    edge.isRegionOnRight = isRayOnRight ? isRegionAlongRay : isRegionBehind;
    edge.isRegionOnLeft = isRayOnRight ? isRegionBehind : isRegionAlongRay;
}

void vx2dContourOffsetGraph::SpreadRegion(std::size_t firstEdge, std::vector<bool>& isKnown)
{
    std::vector<std::size_t> reached = {firstEdge};
    while (!reached.empty())
    {
        const Edge& edge = m_edges[reached.back()];
        const std::size_t known = reached.back();
        reached.pop_back();
        for (const std::size_t vertex : {edge.from, edge.to})
        {
            const std::vector<Leaving>& leaving = m_leaving[vertex];
            if (leaving.size() != 2)
                continue;
            const auto& [own, next] =
                leaving[0].edge == known ? std::pair(leaving[0], leaving[1]) : std::pair(leaving[1], leaving[0]);
            Edge& other = m_edges[next.edge];
            if (isKnown[next.edge] || other.isBoundary != edge.isBoundary)
                continue;
            const bool runsOn = own.isFromStart != next.isFromStart;
            other.isRegionOnLeft = runsOn ? edge.isRegionOnLeft : edge.isRegionOnRight;
            other.isRegionOnRight = runsOn ? edge.isRegionOnRight : edge.isRegionOnLeft;
            isKnown[next.edge] = true;
            reached.push_back(next.edge);
        }
    }
}

std::size_t vx2dContourOffsetGraph::CountCrossings(const Point& point, const Edge* ignored) const
{
    RightRayIntersectionChecker checker(point, 0);
    for (const std::size_t index : m_tree.Find(checker.GetQueryBox()))
        if (index < m_edges.size() && m_edges[index].isBoundary && &m_edges[index] != ignored)
            checker.Visit(*m_edges[index].geometry);
    return checker.GetCrossings();
}

void vx2dContourOffsetGraph::ValidateVerticesDegrees() const
{
    for (const std::vector<Leaving>& leaving : m_leaving)
    {
        const auto isBoundary = [this](const Leaving& one) { return m_edges[one.edge].isBoundary; };
        const auto isOut = [&](const Leaving& one) { return isBoundary(one) && IsRegionOnLeft(one); };
        const auto isIn = [&](const Leaving& one) { return isBoundary(one) && !IsRegionOnLeft(one); };
        if (std::ranges::any_of(leaving, isOut) != std::ranges::any_of(leaving, isIn))
            Throw(u"ValidateVerticesDegrees", u"Graph vertex has only out edges or only in edges.");
    }
}

bool vx2dContourOffsetGraph::IsRegionOnLeft(const Leaving& leaving) const
{
    const Edge& edge = m_edges[leaving.edge];
    return leaving.isFromStart ? edge.isRegionOnLeft : edge.isRegionOnRight;
}

Point vx2dContourOffsetGraph::GetLeavingDirection(const Leaving& leaving) const
{
    const Curve& curve = *m_edges[leaving.edge].geometry;
    const Point direction = GetNormalized(vx2dGeometryTangentCalc::GetDirection(curve, leaving.isFromStart ? 0 : 1));
    return leaving.isFromStart ? direction : -direction;
}

/// Beside the end of an edge. Whatever begins or ends there takes the point from here, so that it fits bit for bit.
Point vx2dContourOffsetGraph::GetOffsetPoint(const Leaving& leaving, bool isLeft, double distance) const
{
    const Edge& edge = m_edges[leaving.edge];
    const Point& vertex = m_vertices[leaving.isFromStart ? edge.from : edge.to];
    const Point left = std::abs(distance) * TurnLeft(GetLeavingDirection(leaving));
    return isLeft ? vertex + left : vertex - left;
}

/// Where two lines leave less than half a turn between them, their copies cross and needn't go on. That is all there is
/// to do at most corners of a polygon, and spares the copies of short edges from crossing dozens of others.
auto vx2dContourOffsetGraph::GetOffsetEnd(const Leaving& leaving, bool isLeft, double distance) const -> OffsetEnd
{
    const OffsetEnd whole{GetOffsetPoint(leaving, isLeft, distance), 0};
    const Edge& edge = m_edges[leaving.edge];
    const std::size_t vertex = leaving.isFromStart ? edge.from : edge.to;
    const std::vector<Leaving>& neighbours = m_leaving[vertex];
    if (neighbours.size() != 2)
        return whole;
    const Leaving& other = neighbours[neighbours[0].edge == leaving.edge ? 1 : 0];
    const Curve& otherLine = *m_edges[other.edge].geometry;
    if (!vxGeometryUtils::IsLine(*edge.geometry) || !vxGeometryUtils::IsLine(otherLine))
        return whole;

    const Point direction = GetLeavingDirection(leaving);
    const Point otherDirection = GetLeavingDirection(other);
    const double sine = isLeft ? Cross(direction, otherDirection) : Cross(otherDirection, direction);
    const double toCorner = std::abs(distance) / (1 - Dot(direction, otherDirection));
    const double cutOff = sine * toCorner;
    if (!(cutOff > 0 && cutOff < std::min(edge.geometry->GetLength(), otherLine.GetLength())))
        return whole;
    const Point inwards = TurnLeft(isLeft ? direction - otherDirection : otherDirection - direction);
    return {m_vertices[vertex] + toCorner * inwards, cutOff};
}

std::vector<OffsetPiece> vx2dContourOffsetGraph::GetOffsetEdges(double distance) const
{
    const bool goesIntoRegion = distance < 0;
    std::vector<OffsetPiece> pieces;
    for (std::size_t edge = 0; edge < m_edges.size(); ++edge)
    {
        if (m_edges[edge].isRegionOnLeft == goesIntoRegion)
            AppendOffsetEdge(pieces, edge, true, distance);
        if (m_edges[edge].isRegionOnRight == goesIntoRegion)
            AppendOffsetEdge(pieces, edge, false, distance);
    }
    return pieces;
}

void vx2dContourOffsetGraph::AppendOffsetEdge(std::vector<OffsetPiece>& pieces, std::size_t edge, bool isLeft,
                                              double distance) const
{

    const auto [start, cutOffStart] = GetOffsetEnd({edge, true}, isLeft, distance);
    const auto [end, cutOffEnd] = GetOffsetEnd({edge, false}, !isLeft, distance);
    if (start == end || cutOffStart + cutOffEnd >= m_edges[edge].geometry->GetLength())
        return;
    const auto moved = VisitGeometry(
        *m_edges[edge].geometry,
        [&](const Line&) -> CurvePointer { return std::make_unique<Line>(start, end); },
        [&](const Arc& arc) -> CurvePointer
        {
            const bool isTowardsCentre = arc.IsClockwise() != isLeft;
            const double radius = arc.GetRadius() + (isTowardsCentre ? -1 : 1) * std::abs(distance);
            if (radius <= Rounding)
                return {};
            return std::make_unique<Arc>(arc.GetCenter(), radius, arc.GetStartAngle(), arc.GetSweepAngle(), start, end);
        });
    if (!moved)
        return;
    if (isLeft == (distance > 0))
        moved->Reverse();
    pieces.push_back({.geometry = moved, .generator = edge});
}

std::vector<OffsetPiece> vx2dContourOffsetGraph::GetOffsetJunctionArcs(double distance) const
{
    std::vector<OffsetPiece> pieces;
    for (std::size_t vertex = 0; vertex < m_vertices.size(); ++vertex)
        if (m_leaving[vertex].empty())
            AppendCircle(pieces, vertex, distance);
        else
            AppendJunctionArc(pieces, vertex, distance);
    return pieces;
}

void vx2dContourOffsetGraph::AppendCircle(std::vector<OffsetPiece>& pieces, std::size_t vertex, double distance) const
{
    const Point& centre = m_vertices[vertex];
    const bool isInRegion = CountCrossings(centre, nullptr) % 2 == 1;
    if (isInRegion != (distance < 0))
        return;
    for (const double startAngle : {0.0, 180.0})
    {
        const CurvePointer half = std::make_unique<Arc>(centre, std::abs(distance), startAngle, 180);
        if (distance < 0)
            half->Reverse();
        pieces.push_back({.geometry = half, .junctionVertex = vertex});
    }
}

/// In their order around the vertex. The circle tells it also for edges that set out side by side.
auto vx2dContourOffsetGraph::GetSpokes(std::size_t vertex) const -> std::vector<Spoke>
{
    const std::vector<Leaving>& leaving = m_leaving[vertex];
    double radius = std::numeric_limits<double>::max();
    for (const Leaving& one : leaving)
        radius = std::min(radius, GetLength(m_vertices[m_edges[one.edge].from] - m_vertices[m_edges[one.edge].to]) / 2);

    std::vector<Spoke> spokes;
    for (const Leaving& one : leaving)
    {
        const double lean = VisitGeometry(
            *m_edges[one.edge].geometry,
            [](const Line&) { return 0.0; },
            [&](const Arc& arc)
            {
                const double half = misc::DegreesPerRadian * std::asin(std::min(1.0, radius / (2 * arc.GetRadius())));
                return arc.IsClockwise() == one.isFromStart ? -half : half;
            });
        double angle = GetAngleDeg(GetLeavingDirection(one)) + lean;
        misc::NormalizeAngle360(angle);
        spokes.push_back({one, angle, lean});
    }
    std::ranges::stable_sort(spokes, {}, &Spoke::angle);
    return spokes;
}

/// The new boundary runs around the vertex where two neighbouring edges leave more than half a turn between them. Only
/// one pair can.
void vx2dContourOffsetGraph::AppendJunctionArc(std::vector<OffsetPiece>& pieces, std::size_t vertex,
                                               double distance) const
{
    const std::vector<Spoke> spokes = GetSpokes(vertex);
    for (std::size_t i = 0; i < spokes.size(); ++i)
    {
        const Spoke& spoke = spokes[i];
        const Spoke& next = spokes[(i + 1) % spokes.size()];
        const double between = next.angle - spoke.angle + (i + 1 == spokes.size() ? 360 : 0);
        const double sweep = between - next.lean + spoke.lean - 180;
        if (sweep <= 0 || IsRegionOnLeft(spoke.leaving) != (distance < 0))
            continue;
        const Point start = GetOffsetPoint(spoke.leaving, true, distance);
        const Point end = GetOffsetPoint(next.leaving, false, distance);
        if (start == end)
            continue;
        const Point& centre = m_vertices[vertex];
        const CurvePointer arc =
            std::make_unique<Arc>(centre, std::abs(distance), GetAngleDeg(start - centre), sweep, start, end);
        if (distance < 0)
            arc->Reverse();
        pieces.push_back({.geometry = arc, .junctionVertex = vertex});
    }
}

bool vx2dContourOffsetGraph::IsTooClose(const Point& point, const OffsetPiece& piece, double distance,
                                        double rounding) const
{
    return m_tree.AnyNear(point,
                          distance + rounding,
                          [&](std::size_t index)
                          {
                              if (index >= m_edges.size())
                                  return m_singlePoints[index - m_edges.size()] != piece.junctionVertex;
                              return index != piece.generator &&
                                     IsEdgeTooClose(point, piece, m_edges[index], distance, rounding);
                          });
}

bool vx2dContourOffsetGraph::IsEdgeTooClose(const Point& point, const OffsetPiece& piece, const Edge& edge,
                                            double distance, double rounding) const
{
    if (piece.junctionVertex != edge.from && piece.junctionVertex != edge.to)
        return vxMinSquaredDistance::Calculate(point, *edge.geometry).squaredDistance <=
               (distance + rounding) * (distance + rounding);

    // An edge that leaves the vertex of the arc leads away from the point. Only an arc may come back, and it is nearest
    // at its other end then.
    const Point& otherEnd = m_vertices[piece.junctionVertex == edge.from ? edge.to : edge.from];
    return vxGeometryUtils::IsArc(*edge.geometry) && GetLength(point - otherEnd) < distance - rounding;
}

} // namespace cadcam
