/*
 * Finds the point of a curve that is nearest to a given point, with its squared distance and its
 * parameter. Segments are the base case: polylines try each of theirs and contours each element,
 * at any depth, keeping the smallest distance. Arcs are solved by angle, with help from
 * vxGeometryEvaluator. The tests for polylines in space at the end rest on the same segment
 * calculation and compare bounding boxes first.
 */
#include <cadcam/curves/measuring/vxMinSquaredDistance.h>

#include <cadcam/curves/measuring/vxGeometryEvaluator.h>
#include <cadcam/curves/visitgeometry.h>
#include <cadcam/errors/raising.h>
#include <cadcam/values/tolerances.h>
#include <cadcam/values/vectors.h>

#include <misc/numbers/angles.h>

#include <algorithm>
#include <cmath>
#include <optional>

namespace cadcam::vxMinSquaredDistance
{
namespace
{

using PlanePoint = vxTPoint2d<double>;
using Result = Nearest<PlanePoint>;

Result GetNearestEnd(const PlanePoint& point, const vx2dArc<double>& arc)
{
    const double toStart = GetSquaredLength(arc.GetStartPoint() - point);
    const double toEnd = GetSquaredLength(arc.GetEndPoint() - point);
    // The end wins when rounding alone could make the difference.
    if (toEnd - RelativeRounding * std::min(toEnd, 1.0) > toStart)
        return {toStart, 0, arc.GetStartPoint()};
    return {toEnd, 1, arc.GetEndPoint()};
}

Result GetNearestOnArc(const PlanePoint& point, const vx2dArc<double>& arc)
{
    const double sweep = arc.GetSweepAngle();
    // An arc that hardly turns is treated as its start point. This also keeps the sweep from being
    // zero in the division below.
    if (std::abs(sweep) <= Rounding)
        return {GetSquaredLength(arc.GetStartPoint() - point), 0, arc.GetStartPoint()};
    // The ends may lie a trace beside the circle, and further than any tolerance once the arc was far away.
    if (const std::optional<double> end = vxGeometryEvaluator::IsStartOrEndPoint(arc, point))
        return {0, *end, point};

    const PlanePoint arm = point - arc.GetCenter();
    // An arc that starts at 90 degrees and sweeps by -90 meets the direction of 30 degrees after
    // -1 * (30 - 90) = 60 degrees, so at the parameter 60 / 90.
    double angle = std::copysign(1.0, sweep) * (GetAngleDeg(arm) - arc.GetStartAngle()); // in the arc's own direction
    misc::NormalizeAngle360(angle);
    // Outside the sweep only an end can be nearest. A direction just before the start comes out
    // close to 360 and lands here too, where the start is found. One that is past the end by no
    // more than Rounding stays on the arc, and the limit of 1 below catches it.
    if (angle - Rounding > std::abs(sweep))
        return GetNearestEnd(point, arc);

    const double parameter = std::min(angle / std::abs(sweep), 1.0);
    // The nearest point of a circle lies on the ray from the centre through the point. With a
    // radius of 5 and a point 3 from the centre the gap is 2, and squaring makes inside and
    // outside alike.
    const double gap = arc.GetRadius() - GetLength(arm);
    return {gap * gap, parameter, vxGeometryEvaluator::GetPointFromParameter(arc, parameter)};
}

Result GetNearestOnPolyLine(const PlanePoint& point, const vx2dPolyLine<double>& polyLine)
{
    const std::vector<PlanePoint>& points = polyLine.GetPoints();
    if (points.empty())
        ThrowAt(u"cadcam::vxMinSquaredDistance::CalculateToGeometry",
                u"Impossible to calculate distance to epmty polyline");
    // A polyline with a single point is measured as a segment from that point to itself.
    Result nearest = Calculate(point, points.front(), points[points.size() > 1 ? 1 : 0]);
    for (std::size_t segment = 1; segment + 1 < points.size(); ++segment)
    {
        const Result candidate = Calculate(point, points[segment], points[segment + 1]);
        // Only a smaller distance replaces the result. When the nearest point is a corner shared
        // by two segments, the earlier one keeps it, with the parameter 1.
        if (candidate.squaredDistance < nearest.squaredDistance)
        {
            nearest = candidate;
            nearest.element = segment;
        }
    }
    return nearest;
}

/// Nothing for a contour that holds no points at any depth.
std::optional<Result> FindNearest(const PlanePoint& point, const vx2dGeometry<double>& curve);

std::optional<Result> FindNearestInContour(const PlanePoint& point, const vx2dContour<double>& contour)
{
    std::optional<Result> nearest;
    for (std::size_t element = 0; element < contour.GetElements().size(); ++element)
    {
        // An element that is an empty contour yields nothing and is passed over, but an empty
        // polyline throws and ends the whole search.
        const std::optional<Result> candidate = FindNearest(point, *contour.GetElements()[element]);
        if (candidate && (!nearest || candidate->squaredDistance < nearest->squaredDistance))
        {
            nearest = candidate;
            // Overwrites the index that the element has set for its own parts. The parameter isn't
            // converted, so it still belongs to the innermost segment or arc and not to the whole
            // contour.
            nearest->element = element;
        }
    }
    return nearest;
}

std::optional<Result> FindNearest(const PlanePoint& point, const vx2dGeometry<double>& curve)
{
    return VisitGeometry(
        curve,
        [&](const vx2dPoint<double>& other) -> std::optional<Result>
        { return Result{GetSquaredLength(other.GetPoint() - point), 0, other.GetPoint()}; },
        [&](const vx2dLine<double>& line) -> std::optional<Result>
        { return Calculate(point, line.GetStartPoint(), line.GetEndPoint()); },
        [&](const vx2dArc<double>& arc) -> std::optional<Result> { return GetNearestOnArc(point, arc); },
        [&](const vx2dPolyLine<double>& polyLine) -> std::optional<Result>
        { return GetNearestOnPolyLine(point, polyLine); },
        [&](const vx2dContour<double>& contour) { return FindNearestInContour(point, contour); });
}

} // namespace

template <class Point>
Nearest<Point> Calculate(const Point& point, const Point& a, const Point& b)
{
    using Number = typename Nearest<Point>::Number;
    const Point way = b - a;
    const Number done = Dot(point - a, way);
    const Number all = GetSquaredLength(way);
    // A segment without length has done and all at 0 and leaves here, so the division below never
    // gets a zero. For a = (0, 0), b = (4, 0) and the point (1, 3), done is 4 and all is 16, which
    // gives the parameter 0.25, the nearest point (1, 0) and the squared distance 9.
    if (done <= 0)
        return {GetSquaredLength(a - point), 0, a};
    if (done >= all)
        return {GetSquaredLength(b - point), 1, b};
    const Number parameter = done / all;
    const Point nearest = a + parameter * way;
    return {GetSquaredLength(nearest - point), parameter, nearest};
}

// The template is defined in this source file, so callers elsewhere can use just the point types
// instantiated here. Another type needs its own line.
template Nearest<vxTPoint2d<float>> Calculate(const vxTPoint2d<float>&, const vxTPoint2d<float>&,
                                              const vxTPoint2d<float>&);
template Nearest<vxTPoint2d<double>> Calculate(const vxTPoint2d<double>&, const vxTPoint2d<double>&,
                                               const vxTPoint2d<double>&);
template Nearest<vxTPoint3d<float>> Calculate(const vxTPoint3d<float>&, const vxTPoint3d<float>&,
                                              const vxTPoint3d<float>&);
template Nearest<vxTPoint3d<double>> Calculate(const vxTPoint3d<double>&, const vxTPoint3d<double>&,
                                               const vxTPoint3d<double>&);

Nearest<vxTPoint2d<double>> Calculate(const vxTPoint2d<double>& point, const vx2dGeometry<double>& curve)
{
    if (const std::optional<Result> nearest = FindNearest(point, curve))
        return *nearest;
    ThrowAt(u"cadcam::vxMinSquaredDistance::CalculateToGeometry", u"Impossible to calculate distance to empty contour");
}

Nearest<vxTPoint3d<float>> CalculateToLine(const vxTPoint3d<float>& point, const vxTPoint3d<float>& a,
                                           const vxTPoint3d<float>& b)
{
    const vxTPoint3d<float> way = b - a;
    const float squaredLength = GetSquaredLength(way);
    if (squaredLength == 0)
        ThrowAt(u"cadcam::vxMinSquaredDistance::CalculateToLine",
                u"Impossible to calculate distance to degenerate line");
    // Not limited to 0 to 1, as the line goes on beyond both points. That is the difference from
    // Calculate, which stops at the ends, and the reason why equal points must be refused above.
    const float parameter = Dot(point - a, way) / squaredLength;
    const vxTPoint3d<float> nearest = a + parameter * way;
    return {GetSquaredLength(nearest - point), parameter, nearest};
}

} // namespace cadcam::vxMinSquaredDistance

namespace cadcam
{
namespace
{

vx3dBoundingBox<float> GetBoxAround(const vxTPoint3d<float>& point, float reach)
{
    vx3dBoundingBox<float> box{point, point};
    box.Inflate({reach, reach, reach});
    return box;
}

} // namespace

bool IsPointNearPolyLine(const vxTPoint3d<float>& point, const vx3dPolyLine<float>& polyLine, float tolerance)
{
    const vx3dBoundingBox<float> reach = GetBoxAround(point, tolerance);
    const std::vector<vxTPoint3d<float>>& points = polyLine.GetPoints();
    const auto isNear = [&](const vxTPoint3d<float>& a, const vxTPoint3d<float>& b)
    {
        return GetSegmentBoundingBox(a, b).Intersects(reach) &&
               tolerance * tolerance >= vxMinSquaredDistance::Calculate(point, a, b).squaredDistance;
    };
    // Runs the test on each pair of neighbouring points, which are the segments, and stops at the
    // first that is near. With fewer than two points there is no pair and the answer is false.
    return std::ranges::adjacent_find(points, isNear) != points.end();
}

// Only the vertices are tested, not the lines between them, which may stray further. Without any
// vertices the answer is true. The box of the whole polyline rules out distant vertices before its
// segments are tried.
bool AreVerticesNearPolyLine(const vx3dPolyLine<float>& vertices, const vx3dPolyLine<float>& polyLine, float tolerance)
{
    const vx3dBoundingBox<float> box = polyLine.GetBoundingBox();
    const auto isNear = [&](const vxTPoint3d<float>& point)
    { return box.Intersects(GetBoxAround(point, tolerance)) && IsPointNearPolyLine(point, polyLine, tolerance); };
    return std::ranges::all_of(vertices.GetPoints(), isNear);
}

} // namespace cadcam
