/*
 * Cuts curves at one common set of points. The set is filled first, from all ends, the extreme
 * points of arcs and all meetings, and points within the tolerance become one. Then each curve is
 * cut at the points of the set that lie on it, and every piece is built anew between two of them,
 * so pieces that nearly met share exact ends. Cutting arcs at their extremes keeps the pieces
 * within the boxes of their ends; where shifted ends spoil that, the centre is moved or a line
 * takes over.
 */
#include <cadcam/contours/vxSplitGeometries.h>

#include <cadcam/contours/meetingpoints.h>
#include <cadcam/contours/vxUniquePointsSet.h>
#include <cadcam/curves/copygeometry.h>
#include <cadcam/curves/kindofcurve.h>
#include <cadcam/curves/making/arcs.h>
#include <cadcam/curves/measuring/extrema.h>
#include <cadcam/curves/measuring/vxGeometryEvaluator.h>
#include <cadcam/curves/measuring/vxMinSquaredDistance.h>
#include <cadcam/errors/raising.h>

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>
#include <tuple>

namespace cadcam::vxSplitGeometries
{
namespace
{

using Arc = vx2dArc<double>;
using Curve = vx2dGeometry<double>;
using CurvePointer = misc::vxAutoPointer<Curve>;
using Line = vx2dLine<double>;
using Point = vxTPoint2d<double>;

/// The ends, and where an arc runs straight along an axis.
void AppendExtremumPoints(std::vector<Point>& points, const Curve& curve)
{
    const auto appendEnds = [&](const Curve& known)
    {
        points.push_back(known.GetStartPoint());
        points.push_back(known.GetEndPoint());
    };
    VisitGeometry(
        curve,
        [&](const Line& line) { appendEnds(line); },
        [&](const Arc& arc)
        {
            appendEnds(arc);
            const double from = arc.GetStartAngle();
            const auto [low, high] = std::minmax({from, from + arc.GetSweepAngle()});
            // Visits the multiples of 90 degrees within the sweep. An arc from 30 over 200 degrees
            // covers 30 to 230 and gets points at 90 and 180; one from 30 over -100 covers -70 to
            // 30 and gets one at 0.
            for (double angle = -360; angle <= high; angle += 90)
                if (low <= angle)
                    points.push_back(arc.GetPointAtAngle(angle));
        },
        [&](const vx2dPoint<double>& point) { points.push_back(point.GetPoint()); });
}

vxUniquePointsSet CollectSplitPoints(const Curves& curves, double tolerance)
{
    std::vector<Point> points;
    for (const auto& curve : curves)
        AppendExtremumPoints(points, *curve);
    // Meetings are sought without a tolerance, as the set unites near points afterwards.
    for (const auto& meetings : FindMeetingPoints(curves, 0))
        for (const MeetingPoint& meeting : meetings)
            points.push_back(meeting.point);
    return {points, tolerance};
}

// The comparison is exact, so even an arc that sticks out by a rounding error is noticed.
bool FitsBoxOfEnds(const Curve& curve)
{
    return curve.GetBoundingBox() == GetSegmentBoundingBox(curve.GetStartPoint(), curve.GetEndPoint());
}

/// Where the arc passes straight above or beside its centre just before an end, the centre moves, as far from both ends
/// as before, until that happens at the end.
CurvePointer FitArcInBoundingBoxOfEndpoints(const Arc& arc)
{
    const Point start = arc.GetStartPoint();
    const Point end = arc.GetEndPoint();
    const Point fromStart = arc.GetCenter() - start;
    const Point fromEnd = arc.GetCenter() - end;
    const auto getSmaller = [](double a, double b) { return std::abs(a) < std::abs(b) ? a : b; };

    Point centre = arc.GetCenter();
    bool isLine = false;
    // Different signs mean that the centre lies between the ends in x. Take the ends (0, 0) and
    // (4, 2) and the centre (3.9, -2.8): the differences are 3.9 and -0.1, and the smaller one
    // moves the centre to x = 4. The equation for equal distances then gives y = -3, which is 5
    // from both ends.
    if (fromStart.x * fromEnd.x < 0)
    {
        // Ends at the same height would make the division below one by zero. The centre is then
        // not used, for a line is returned.
        isLine = end.y == start.y;
        centre.x -= getSmaller(fromStart.x, fromEnd.x);
        centre.y = ((2 * centre.x - end.x - start.x) * (start.x - end.x) / (end.y - start.y) + end.y + start.y) * 0.5;
    }
    if (fromStart.y * fromEnd.y < 0)
    {
        isLine = isLine || end.x == start.x;
        centre.y -= getSmaller(fromStart.y, fromEnd.y);
        centre.x = ((2 * centre.y - end.y - start.y) * (start.y - end.y) / (end.x - start.x) + end.x + start.x) * 0.5;
    }
    if (isLine)
        return misc::MakeAutoPointer<Line>(start, end);

    auto fitted = misc::MakeAutoPointer<Arc>(centre, start, end, arc.IsClockwise());
    if (!vxGeometryUtils::AreExtremaAtEndPoints(*fitted)) // which lets rounding pass
        ThrowAt(u"cadcam::vxSplitGeometries::FitArcInBoundingBoxOfEndpoints",
                u"FitArcInBoundingBoxOfEndpoints failed.");
    return fitted;
}

bool IsAlmostStraight(const Curve& curve)
{
    constexpr double Precision = 1e-8F;

    if (vxGeometryUtils::IsLine(curve))
        return false;
    const double distance = GetLength(curve.GetEndPoint() - curve.GetStartPoint());
    const double length = curve.GetLength();
    // An arc is longer than its chord by about its squared angle in radians divided by 24, so arcs
    // up to some 0.028 degrees count as straight. Equal ends would divide by zero: a full circle
    // is not straight, a curve without length is.
    return distance == 0 ? length == 0 : std::abs(length / distance - 1) <= Precision;
}

/// A point of the set that lies on a curve.
struct Cut
{
    // From 0 at the start of the curve to 1 at its end.
    double parameter;
    Point point;
};

/// How far a point of the set may be from a curve that passes through it.
double GetReach(const Curve& curve, double tolerance)
{
    // The root of two allows for a shift by the tolerance in both x and y: 0.01 gives 0.0141. The
    // first part covers rounding, which grows with the coordinates.
    return GetScale(curve) * std::numeric_limits<double>::epsilon() + std::numbers::sqrt2 * tolerance;
}

std::vector<Cut> FindCuts(const Curve& curve, const vxUniquePointsSet& points, double tolerance)
{
    const double reach = GetReach(curve, tolerance);
    // More than the tolerance, which alone may be lost in large coordinates, and with it the ends of the curve.
    const double margin = tolerance + GetScale(curve) * std::numeric_limits<double>::epsilon();
    vx2dBoundingBox<double> box = curve.GetBoundingBox();
    box.Inflate({margin, margin});
    // The points of the set that stand for the ends, which may differ slightly from the ends
    // themselves.
    const Point start = points.Find(curve.GetStartPoint());
    const Point end = points.Find(curve.GetEndPoint());

    // Other points may lie as near to an end. The curve must not go there and back, or on to them.
    std::vector<Cut> cuts = {{0, start}};
    for (const Point& point : points.GetPointsInBox(box))
    {
        if (point == start || point == end)
            continue;
        const auto nearest = vxMinSquaredDistance::Calculate(point, curve);
        // The bounds are strict, so only the two ends hold the parameters 0 and 1 and stay first
        // and last after sorting.
        if (std::sqrt(std::max(0.0, nearest.squaredDistance)) <= reach && nearest.parameter > 0 &&
            nearest.parameter < 1)
            cuts.push_back({nearest.parameter, point});
    }
    cuts.push_back({1, end});
    std::ranges::stable_sort(cuts, {}, &Cut::parameter);
    // Only neighbours are compared, so a closed curve with cuts on its way keeps its point at both
    // ends. A short curve whose ends became one point, with no cut between, is left with one cut
    // and yields no piece.
    const auto repeated = std::ranges::unique(cuts, {}, &Cut::point);
    cuts.erase(repeated.begin(), repeated.end());
    return cuts;
}

CurvePointer GetPiece(const Curve& curve, const Cut& from, const Cut& to, double reach)
{
    // The middle is taken from the uncut curve and keeps the bulge, while the ends come from the
    // set.
    const Point middle = vxGeometryEvaluator::GetPointFromParameter(curve, (from.parameter + to.parameter) * 0.5);
    CurvePointer piece = CreateCurveThroughThreePoints(from.point, middle, to.point);
    if (!piece)
        ThrowAt(u"cadcam::vxSplitGeometries::SplitGeometryWithPoints", u"Failed to calculate subgeometry.");

    const auto makeLine = [&] { return misc::MakeAutoPointer<Line>(from.point, to.point); };
    if (!FitsBoxOfEnds(*piece))
    {
        const auto& arc = dynamic_cast<const Arc&>(*piece); // a line always fits
        // Such a small arc is no larger than the shift its ends may have had, so its centre isn't
        // worth moving.
        piece = arc.GetRadius() > reach ? FitArcInBoundingBoxOfEndpoints(arc) : CurvePointer(makeLine());
    }
    return IsAlmostStraight(*piece) ? CurvePointer(makeLine()) : piece;
}

Curves SplitAllGeometries(const Curves& curves, const vxUniquePointsSet& points, double tolerance)
{
    Curves pieces;
    for (const auto& original : curves)
    {
        // Its point is in the set already and stays in the result.
        if (IsZeroLength(*original, tolerance) && original->GetStartPoint() == original->GetEndPoint())
            continue;
        // Curves that lie on each other are cut alike, whichever way they run.
        const CurvePointer curve = CopyGeometry(*original);
        const Point start = curve->GetStartPoint();
        const Point end = curve->GetEndPoint();
        // Compares x first and then y: a line from (5, 0) to (1, 0) is cut from (1, 0) onwards. A
        // closed curve is never turned. Only the copy is reversed, as the original is shared with
        // the caller.
        const bool isReversed = std::tie(start.x, start.y) > std::tie(end.x, end.y);
        if (isReversed)
            curve->Reverse();

        const std::vector<Cut> cuts = FindCuts(*curve, points, tolerance);
        for (std::size_t i = 1; i < cuts.size(); ++i)
        {
            const CurvePointer piece = GetPiece(*curve, cuts[i - 1], cuts[i], GetReach(*curve, tolerance));
            if (isReversed)
                piece->Reverse();
            pieces.push_back(CopyGeometry<boost::shared_ptr>(*piece));
        }
    }
    return pieces;
}

} // namespace

Pieces Split(const Curves& curves, double tolerance)
{
    // Needs all curves before the first one is cut, since a curve is also cut where later ones
    // meet it.
    const vxUniquePointsSet points = CollectSplitPoints(curves, tolerance);
    return {SplitAllGeometries(curves, points, tolerance), points.GetPoints()};
}

} // namespace cadcam::vxSplitGeometries
