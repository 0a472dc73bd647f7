/*
 * Locates a point against a closed polyline or a box, and builds on that to compare whole
 * polylines. Locate counts crossings of the ray; GetPointLocation feeds it segments picked in a
 * single pass, while Polygon finds them through a tree that is built once for many points. To
 * judge a line, Polygon cuts it where it meets the boundary and locates the middle of each
 * stretch.
 */
#include <cadcam/curves/meeting/pointlocation.h>

#include <cadcam/curves/measuring/vxGeometryEvaluator.h>
#include <cadcam/curves/measuring/vxMinSquaredDistance.h>
#include <cadcam/curves/meeting/segmenttree.h>
#include <cadcam/curves/meeting/vxIsIntersect.h>
#include <cadcam/errors/raising.h>
#include <cadcam/values/tolerances.h>

#include <algorithm>
#include <cmath>
#include <ranges>

// A point is inside when a ray from it to the right crosses the boundary an odd number of times. Where the ray meets a
// corner, it crosses the segments whose upper end lies there: one when the boundary passes through, two or none when it
// turns back.

namespace cadcam
{
namespace
{

using Box = vx2dBoundingBox<double>;
using Line = vx2dLine<double>;
using Point = vxTPoint2d<double>;
using PolyLine = vx2dPolyLine<double>;

/// What lies on a slanted side is seldom exactly there, and less so among large coordinates.
double GetBoundaryTolerance(double scale) noexcept
{
    // The second term takes over above a scale of 10000; at 1000000 the tolerance is 1e-9.
    return std::max(1e-11, 1e-15 * scale);
}

enum class Meeting
{
    None,
    Crossing,
    OnSegment ///< the point itself, within the tolerance
};

// Counts the upper end of a segment but not the lower one. In the polygon (0, -1), (1, 0), (0, 1),
// (-1, 0), the ray from (0, 0) meets the corner (1, 0), the upper end of the first segment and the
// lower end of the second: one crossing, so inside. A level segment at the height of the point
// must not get here, as it has no upper end.
template <class T>
bool IsCrossed(const vxTPoint2d<T>& point, const vxTPoint2d<T>& a, const vxTPoint2d<T>& b)
{
    const auto& [lower, upper] = a.y > b.y ? std::pair(b, a) : std::pair(a, b);
    if (upper.y == point.y)
        return upper.x > point.x;
    if (!(lower.y < point.y && point.y < upper.y))
        return false;
    return a.x + (b.x - a.x) * ((point.y - a.y) / (b.y - a.y)) >= point.x;
}

template <class T>
Meeting MeetRay(const vxTPoint2d<T>& point, const vxTPoint2d<T>& a, const vxTPoint2d<T>& b, T tolerance)
{
    const auto [low, high] = std::minmax({a.y, b.y});
    if (high < point.y - tolerance || low > point.y + tolerance)
        return Meeting::None;
    if (high - low <= tolerance)
    {
        // For a segment this flat, comparing x is enough, which also covers one without length.
        const auto [left, right] = std::minmax({a.x, b.x});
        if (point.x + tolerance >= left && right + tolerance >= point.x)
            return Meeting::OnSegment;
        // A level segment is left to its neighbours, which count its ends. One that is only nearly
        // level still has an upper and a lower end and must be counted, or the number of crossings
        // could be off by one.
        if (low == high)
            return Meeting::None;
    }
    else if (vxMinSquaredDistance::Calculate(point, a, b).squaredDistance <= tolerance * tolerance)
        return Meeting::OnSegment;
    return IsCrossed(point, a, b) ? Meeting::Crossing : Meeting::None;
}

/// @param segments the places where the segments begin that the ray may meet
template <class T>
PointLocation Locate(const vxTPoint2d<T>& point, const std::vector<vxTPoint2d<T>>& points, auto segments, T tolerance)
{
    // What joins the end to the start has no length, but is as wide as the end of a level segment.
    if (MeetRay(point, points.back(), points.front(), tolerance) == Meeting::OnSegment)
        return PointLocation::OnBoundary;
    bool isInside = false;
    for (const std::size_t i : segments)
    {
        const Meeting meeting = MeetRay(point, points[i], points[i + 1], tolerance);
        if (meeting == Meeting::OnSegment)
            return PointLocation::OnBoundary;
        // Each segment may come only once, as a second visit would undo its crossing. Their order
        // doesn't matter.
        isInside ^= meeting == Meeting::Crossing;
    }
    return isInside ? PointLocation::Inside : PointLocation::Outside;
}

// A single point has no inside, so this is the whole choice.
template <class T>
PointLocation LocateAtPoint(const vxTPoint2d<T>& point, const vxTPoint2d<T>& other, T tolerance)
{
    return GetSquaredLength(point - other) <= tolerance * tolerance ? PointLocation::OnBoundary
                                                                    : PointLocation::Outside;
}

// Throws for an open polyline. The result refers to the polyline's own points, so the polyline
// must outlive it.
template <class T>
const std::vector<vxTPoint2d<T>>& GetClosedPoints(const vx2dPolyLine<T>& polyLine)
{
    if (!polyLine.IsClosed())
        ThrowAt(u"`anonymous-namespace'::GetPointLocationCalculate", u"Open polylines not supported");
    return polyLine.GetPoints();
}

/// A closed polyline that is asked many questions.
class Polygon
{
public:
    explicit Polygon(const PolyLine& closedPolyLine)
        : m_points(GetClosedPoints(closedPolyLine)),
          m_tree(MakeSegmentTree(m_points)),
          m_scale(GetScale(closedPolyLine))
    {
    }

    /// The same as GetPointLocation.
    [[nodiscard]] PointLocation GetLocation(const Point& point, double tolerance) const
    {
        if (m_points.size() == 1)
            return LocateAtPoint(point, m_points.front(), tolerance);
        const double rounding = RelativeRounding * m_scale;
        // Reaches far to the right but only a little to the left: a segment wholly left of the
        // point can't cross the ray and matters only within the tolerance. The rounding keeps one
        // at the very edge from being missed.
        const Box ray{{point.x - tolerance - rounding, point.y - tolerance}, {Box::Nowhere, point.y + tolerance}};
        return Locate(point, m_points, m_tree.Find(ray), tolerance);
    }

    /// Of its segments.
    [[nodiscard]] const BoxTree& GetTree() const noexcept { return m_tree; }

    /// Whether some part of the line lies there.
    [[nodiscard]] bool HasPartAt(const Line& line, PointLocation location) const
    {
        const Point start = line.GetStartPoint();
        const Point way = line.GetEndPoint() - start;
        const std::vector<double> cuts = GetCuts(line);
        const double tolerance = GetBoundaryTolerance(std::max(m_scale, GetScale(line)));
        // Cuts at 0, 0.25 and 1 are tested at 0.125 and 0.625. A mere touch adds a cut but no
        // stretch of its own, so it doesn't count as a part.
        for (std::size_t i = 1; i < cuts.size(); ++i)
            if (GetLocation(start + (cuts[i - 1] + cuts[i]) * 0.5 * way, tolerance) == location)
                return true;
        return false;
    }

private:
    /// Ascending parameters between which the line doesn't change sides.
    [[nodiscard]] std::vector<double> GetCuts(const Line& line) const
    {
        const Point a = line.GetStartPoint();
        const Point b = line.GetEndPoint();
        // The ends are cuts too, so there is at least one stretch to test.
        std::vector<double> cuts = {0, 1};
        for (const std::size_t i : m_tree.Find(line.GetBoundingBox()))
            if (vxIsIntersect::IsIntersect(a, b, m_points[i], m_points[i + 1]))
                cuts.push_back(vxIsIntersect::GetSegmentIntersectionParameter(a, b, m_points[i], m_points[i + 1]));
        // The line may pass so close to a corner that rounding lets it miss both segments there.
        // Without a cut at the corner, stretches on different sides would be judged by one middle.
        const double tolerance = RelativeRounding * std::max(m_scale, GetScale(line));
        Box reach = line.GetBoundingBox();
        reach.Inflate({tolerance, tolerance});
        const auto cutAt = [&](const Point& corner)
        {
            const auto nearest = vxMinSquaredDistance::Calculate(corner, a, b);
            if (nearest.squaredDistance <= tolerance * tolerance && nearest.parameter > 0 && nearest.parameter < 1)
                cuts.push_back(nearest.parameter);
        };
        // The starts of the segments are enough, as on a closed polyline each end is the start of
        // another.
        for (const std::size_t i : m_tree.Find(reach))
            cutAt(m_points[i]);
        if (m_points.size() == 1)
            cutAt(m_points.front());
        // HasPartAt pairs neighbours, but the tree gives the cuts in no useful order.
        std::ranges::sort(cuts);
        return cuts;
    }

    // Only refers to the points, so the polyline must outlive the Polygon. It has to be declared
    // before m_tree, which is built from it.
    const std::vector<Point>& m_points;
    BoxTree m_tree;
    double m_scale;
};

bool IsSomePartAt(const PolyLine& polyLine, const Polygon& polygon, PointLocation location)
{
    return std::ranges::any_of(polyLine.GetLines(),
                               [&](const Line& line) { return polygon.HasPartAt(line, location); });
}

} // namespace

template <class T>
PointLocation GetPointLocation(const vxTPoint2d<T>& point, const vx2dPolyLine<T>& closedPolyLine, T tolerance)
{
    const std::vector<vxTPoint2d<T>>& points = GetClosedPoints(closedPolyLine);
    if (points.size() == 1)
        return LocateAtPoint(point, points.front(), tolerance);
    // Most segments lie above or below the ray. Leaving them out without jumps halves the time.
    const auto isBesideRay = [&points, top = point.y + tolerance, bottom = point.y - tolerance](std::size_t i)
    {
        const T start = points[i].y;
        const T end = points[i + 1].y;
        // Drops a segment only when both ends are above or both below the band around the ray. One
        // from 0 to 10 stays for a ray at 5, though neither end is near it.
        return !(((start > top) & (end > top)) | ((start < bottom) & (end < bottom)));
    };
    const auto segments = std::views::iota(std::size_t(0), points.size() - 1) | std::views::filter(isBesideRay);
    return Locate(point, points, segments, tolerance);
}

// The template is defined here, so other files can link only to these two number types.
template PointLocation GetPointLocation(const vxTPoint2d<float>&, const vx2dPolyLine<float>&, float);
template PointLocation GetPointLocation(const vxTPoint2d<double>&, const vx2dPolyLine<double>&, double);

PointLocation GetPointLocation(const Point& point, const Box& box, double tolerance)
{
    if (!box.Intersects({point, point}, tolerance))
        return PointLocation::Outside;
    // Inside means more than the tolerance away from each side: in a box from 0 to 10 with a
    // tolerance of 0.1, 0.05 is on the boundary and 0.2 inside. A box no wider than twice the
    // tolerance has no inside.
    const bool isInside = point.x - tolerance > box.min.x && point.y - tolerance > box.min.y &&
                          box.max.x - tolerance > point.x && box.max.y - tolerance > point.y;
    return isInside ? PointLocation::Inside : PointLocation::OnBoundary;
}

bool IsPolygonInsidePolygon(const PolyLine& outer, const PolyLine& inner)
{
    constexpr std::u16string_view Operation = u"`anonymous-namespace'::IsPolygonInsidePolygonCalculate";
    const std::vector<Point>& outerPoints = outer.GetPoints();
    const std::vector<Point>& innerPoints = inner.GetPoints();
    // This comes before the other checks, so an empty outer polyline gives false even when the
    // inner one is empty too.
    if (outerPoints.empty())
        return false;
    if (innerPoints.empty())
        ThrowAt(Operation, u"IsPolygonInsidePolygon: empty inner polygon isn't supported.");
    if (!outer.IsClosed())
        ThrowAt(Operation, u"IsPolygonInsidePolygon: provided outer polygon is open.");
    // A single point holds only a polyline equal to it, compared without a tolerance.
    if (outerPoints.size() == 1)
        return outerPoints == innerPoints;

    const Polygon polygon(outer);
    const PointLocation startLocation = polygon.GetLocation(innerPoints.front(), GetBoundaryTolerance(GetScale(outer)));
    if (startLocation == PointLocation::Outside)
        return false;
    if (innerPoints.size() == 1)
        return true;

    const auto isBeyond = [box = outer.GetBoundingBox()](const Line& line)
    { return !line.GetBoundingBox().Intersects(box); };
    // A segment whose box misses the whole outer box lies outside, which saves the visit below.
    if (std::ranges::any_of(inner.GetLines(), isBeyond))
        return false;

    bool isTouching = startLocation == PointLocation::OnBoundary;
    // Returning false ends the visit, as a segment that crosses the boundary has a part outside. A
    // touch is only noted, since the polyline may go on inside, run along the boundary or leave
    // through a corner.
    const auto staysInside = [&](std::size_t i, std::size_t j)
    {
        if (!vxIsIntersect::IsIntersect(innerPoints[i], innerPoints[i + 1], outerPoints[j], outerPoints[j + 1]))
            return true;
        isTouching = true;
        return !vxIsIntersect::AreCrossing(innerPoints[i], innerPoints[i + 1], outerPoints[j], outerPoints[j + 1]);
    };
    if (!VisitMeetingSegments(innerPoints, polygon.GetTree(), staysInside))
        return false;
    // Without a touch the inner polyline can't have changed sides since its start, which isn't
    // outside. With one, its stretches have to be located, which costs more.
    return !isTouching || !IsSomePartAt(inner, polygon, PointLocation::Outside);
}

bool AreClosedPolylinesOverlapping(const PolyLine& first, const PolyLine& second)
{
    if (first.GetPoints().empty() || second.GetPoints().empty() ||
        !first.GetBoundingBox().Intersects(second.GetBoundingBox()))
        return false;
    // When the boundaries don't meet, either one polyline holds the other, and so its start, or
    // they are apart. Two starts and the test for a meeting therefore cover each case, and a touch
    // counts as overlapping.
    return GetPointLocation(first.GetStartPoint(), second, Rounding) == PointLocation::Inside ||
           GetPointLocation(second.GetStartPoint(), first, Rounding) == PointLocation::Inside ||
           vxIsIntersect::IsIntersect(first, second);
}

bool vxIsIntersect::IsSomePartOutside(const PolyLine& polyLine, const PolyLine& closedPolyLine)
{
    // The size is tested first, so with fewer than two points the answer is false even for an open
    // second polyline, for which Polygon would throw.
    return polyLine.GetPoints().size() > 1 && IsSomePartAt(polyLine, Polygon(closedPolyLine), PointLocation::Outside);
}

bool vxIsIntersect::IsSomePartInside(const PolyLine& polyLine, const PolyLine& closedPolyLine)
{
    // A middle within the tolerance of the boundary isn't inside, so a polyline that only runs
    // along the boundary gives false.
    return polyLine.GetPoints().size() > 1 && IsSomePartAt(polyLine, Polygon(closedPolyLine), PointLocation::Inside);
}

} // namespace cadcam
