/*
 * Tests whether points and polylines meet, and lists the parameters at which a line or another
 * curve meets a polyline. Two polylines are compared by their bounding boxes first and then
 * through a segment tree, while the parameters come from a plain walk over the segments. They
 * follow the order of the polyline rather than ascending, and a corner may give its parameter
 * twice.
 */
#include <cadcam/curves/meeting/vxIsIntersect.h>

#include <cadcam/curves/measuring/vxGeometryEvaluator.h>
#include <cadcam/curves/meeting/intersectpairs.h>
#include <cadcam/curves/meeting/segmenttree.h>
#include <cadcam/values/tolerances.h>

#include <algorithm>
#include <cmath>

namespace cadcam::vxIsIntersect
{
namespace
{

using Line = vx2dLine<double>;
using PolyLine = vx2dPolyLine<double>;

} // namespace

bool IsPointOnPolyline(const Point& point, const PolyLine& polyLine)
{
    const std::vector<Point>& points = polyLine.GetPoints();
    // A single point has no segment to measure to and is compared exactly.
    if (points.size() == 1)
        return point == points.front();
    return !points.empty() && vxGeometryEvaluator::IsPointOnGeometry(polyLine, point);
}

bool IsIntersect(const PolyLine& first, const PolyLine& second)
{
    const std::vector<Point>& points = first.GetPoints();
    const std::vector<Point>& others = second.GetPoints();
    // The visit below goes over segments, and a single point has none.
    if (points.size() == 1)
        return IsPointOnPolyline(points.front(), second);
    if (others.size() == 1)
        return IsPointOnPolyline(others.front(), first);
    if (!first.GetBoundingBox().Intersects(second.GetBoundingBox()))
        return false;

    const auto areApart = [&](std::size_t i, std::size_t j)
    { return !IsIntersect(points[i], points[i + 1], others[j], others[j + 1]); };
    // The visitor returns false for the first pair that meets, which ends the visit, hence the
    // negation.
    return !VisitMeetingSegments(points, MakeSegmentTree(others), areApart);
}

std::vector<double> GetIntersectionParameters(const Line& line, const PolyLine& polyLine)
{
    const Point start = line.GetStartPoint();
    const Point end = line.GetEndPoint();
    const std::vector<Point>& points = polyLine.GetPoints();
    std::vector<double> parameters;
    // Starting at 1 leaves out polylines with fewer than two points without subtracting from a
    // size of 0.
    for (std::size_t i = 1; i < points.size(); ++i)
        if (IsIntersect(start, end, points[i - 1], points[i]))
            parameters.push_back(GetSegmentIntersectionParameter(start, end, points[i - 1], points[i]));
    return parameters;
}

std::vector<double> GetIntersectionParameters(const vx2dGeometry<double>& curve, const PolyLine& polyLine)
{
    const bool isArc = dynamic_cast<const vx2dArc<double>*>(&curve) != nullptr;
    std::vector<double> parameters;
    for (const Line& segment : polyLine.GetLines())
    {
        bool isStartFound = false;
        for (const IntersectionPoint& found : GetIntersections(curve, segment))
        {
            parameters.push_back(found.param1);
            isStartFound |= std::abs(found.param2) <= Rounding;
        }
        // Because of rounding, neither segment may have met the arc where they join.
        const Point start = segment.GetStartPoint();
        // Only the start is tried again, as the end of a segment is the start of the next. The
        // flag keeps this segment from giving its start twice.
        if (isArc && !isStartFound && vxGeometryEvaluator::IsPointOnGeometry(curve, start))
            parameters.push_back(GetParameter(curve, start));
    }
    return parameters;
}

} // namespace cadcam::vxIsIntersect
