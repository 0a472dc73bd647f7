/*
 * Cuts a line or an arc where a segment crosses it and sorts the pieces by side. For an arc, the
 * segment is met with the full circle first; points outside the arc or at its ends are dropped,
 * the others are put in running order, and Cut goes from one to the next. Each piece of an arc is
 * then judged by its middle. Lines have one crossing at most, so there the side of the start
 * decides for both pieces.
 */
#include <cadcam/curves/making/splitbyline.h>

#include <cadcam/curves/measuring/vxGeometryEvaluator.h>
#include <cadcam/curves/meeting/segments.h>
#include <cadcam/values/tolerances.h>

#include <algorithm>
#include <cmath>

namespace intersect
{
namespace
{

using cadcam::RelativeRounding;
using cadcam::Rounding;
using cadcam::vxGeometryEvaluator::GetProjectionPointParameter;
using cadcam::vxIsIntersect::Meeting;
using cadcam::vxIsIntersect::MeetSegments;
using cadcam::vxIsIntersect::PutOnLine;
using Arc = cadcam::vx2dArc<double>;
using Line = cadcam::vx2dLine<double>;
using Point = cadcam::vxTPoint2d<double>;

constexpr double ShortestPiece = 1e-6;

// Only the sign counts, so the length of the line doesn't matter. For a line from (0, 0) to (0,
// 1), the point (1, 0) gives 1 and is right.
bool IsRight(const Point& point, const Line& line)
{
    const Point start = line.GetStartPoint();
    return Cross(point - start, line.GetEndPoint() - start) > 0;
}

template <class Kind>
void Add(SplitPieces<Kind>& pieces, const Kind& piece, bool isRight)
{
    (isRight ? pieces.right : pieces.left).push_back(piece);
}

bool IsAtEnd(const Point& point, const cadcam::vx2dGeometry<double>& curve)
{
    return GetLength(point - curve.GetStartPoint()) <= ShortestPiece ||
           GetLength(point - curve.GetEndPoint()) <= ShortestPiece;
}

// The ends of a piece may lie on the cutting line and can't tell its side; the middle can.
Point GetMiddle(const Arc& arc)
{
    return arc.GetPointAtAngle(arc.GetStartAngle() + arc.GetSweepAngle() / 2);
}

/// Where the segment meets the circle of the arc. Points are worked out from the centre, so that they lie on the circle
/// as exactly as its other points do, however long the segment is.
std::vector<Point> IntersectCircleWithLine(const Arc& arc, const Line& line)
{

    const double radius = arc.GetRadius();
    const Point toStart = line.GetStartPoint() - arc.GetCenter();
    const double length = line.GetLength();
    // Too short to have a reliable direction, the segment is treated as a point that is either on
    // the circle or not.
    if (length <= 1e-6)
        return std::abs(GetLength(toStart) - radius) <= Rounding ? std::vector{line.GetStartPoint()}
                                                                 : std::vector<Point>();

    const Point way = line.GetEndPoint() - line.GetStartPoint();
    const Point direction{way.x / length, way.y / length};
    // Signed, positive when the centre is to the right of the line. With radius 5 around the
    // origin and a line from (-10, 3) to (10, 3), distance is 3, foot (0, 3), toFoot 10 and
    // halfChord 4. The parameters 0.3 and 0.7 give (-4, 3) and (4, 3).
    const double distance = Cross(direction, toStart);
    if (distance * distance > radius * radius + Rounding)
        return {};

    const Point foot = arc.GetCenter() + distance * Point{-direction.y, direction.x};
    const double toFoot = -Dot(direction, toStart);
    // The product keeps more digits than a difference of squares when the line nearly touches. A
    // line just outside, let through by the rounding above, gives a negative product, which
    // becomes zero.
    const double halfChord = std::sqrt(std::max(0.0, (radius - std::abs(distance)) * (radius + std::abs(distance))));
    std::vector<Point> points;
    for (const double fromFoot : {-halfChord, halfChord})
    {
        const double parameter = (toFoot + fromFoot) / length;
        if (parameter >= -Rounding && parameter <= 1 + Rounding)
            points.push_back(PutOnLine(foot + fromFoot * direction, line));
    }
    // Two points this close are one touch, and would cut out a piece of almost no length.
    if (points.size() == 2 && 2 * halfChord <= RelativeRounding * length)
        points.pop_back();
    return points;
}

/// Those between the ends of the arc, in the order in which it comes to them.
std::vector<Point> IntersectArcWithLine(const Arc& arc, const Line& line)
{
    if (cadcam::IsZeroLength(arc, 0))
        return {};
    std::vector<Point> points = IntersectCircleWithLine(arc, line);
    // A parameter above 1 lies on the circle but past the end of the arc.
    std::erase_if(
        points, [&](const Point& point) { return IsAtEnd(point, arc) || GetProjectionPointParameter(arc, point) > 1; });
    std::ranges::sort(points, {}, [&](const Point& point) { return GetProjectionPointParameter(arc, point); });
    return points;
}

std::vector<Arc> Cut(const Arc& arc, const std::vector<Point>& points)
{
    const auto getPiece = [&](const Point& start, const Point& end)
    { return Arc(arc.GetCenter(), start, end, arc.IsClockwise()); };
    // A circle cut at two points has no piece of its own at its start, so the one across it stays
    // whole: cuts at 90 and 270 degrees give 90 to 270 and 270 to 90. If one crossing is at the
    // start, it was dropped before, and the loop below makes the two pieces.
    if (std::abs(arc.GetSweepAngle()) == 360 && points.size() == 2)
        return {getPiece(points[0], points[1]), getPiece(points[1], points[0])};

    std::vector<Arc> pieces;
    Point start = arc.GetStartPoint();
    for (const Point& point : points)
    {
        pieces.push_back(getPiece(start, point));
        start = point;
    }
    pieces.push_back(getPiece(start, arc.GetEndPoint()));
    return pieces;
}

} // namespace

SplitPieces<Arc> SplitArcByLine(const Arc& arc, const Line& cuttingLine)
{
    SplitPieces<Arc> pieces;
    const std::vector<Point> points = IntersectArcWithLine(arc, cuttingLine);
    if (points.empty())
    {
        Add(pieces, arc, IsRight(GetMiddle(arc), cuttingLine));
        return pieces;
    }
    for (const Arc& piece : Cut(arc, points))
        Add(pieces, piece, IsRight(GetMiddle(piece), cuttingLine));
    // When all pieces are on one side, the cuts are given up, so that a touch doesn't divide the
    // arc.
    if (!pieces.left.empty() && !pieces.right.empty())
        return pieces;

    SplitPieces<Arc> whole; // the line only touches it
    Add(whole, arc, IsRight(arc.GetCenter(), cuttingLine));
    return whole;
}

std::optional<SplitPieces<Line>> SplitLineByLine(const Line& line, const Line& cuttingLine)
{
    const auto [kind, point] = MeetSegments(line, cuttingLine);
    if (kind == Meeting::OnOneLine)
        return std::nullopt;

    SplitPieces<Line> pieces;
    if (kind == Meeting::Nowhere || IsAtEnd(point, line))
    {
        Add(pieces, line, IsRight(0.5 * (line.GetStartPoint() + line.GetEndPoint()), cuttingLine));
        return pieces;
    }
    // The second piece gets the opposite side without a test of its own, so rounding can't put
    // both on the same one.
    const bool startsRight = IsRight(line.GetStartPoint(), cuttingLine);
    Add(pieces, Line(line.GetStartPoint(), point), startsRight);
    Add(pieces, Line(point, line.GetEndPoint()), !startsRight);
    return pieces;
}

} // namespace intersect
