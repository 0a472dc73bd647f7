/*
 * Answers whether an outline is normed, and the single questions that normalizing asks on its way.
 * For area and direction, the outline is turned into points by ToPolyLine and closed by CloseAlong
 * along an upright line, so that an open one has an area, too. Questions about ends, heights and
 * the axis read the elements or the bounding box directly. IsNormedProfile combines these with
 * checks of its own for parallel neighbours, direction and ends.
 */
#include <cadcam/profiles/vxRevolvedProfileValidation.h>

#include <cadcam/contours/vx2dContourGapCloser.h>
#include <cadcam/contours/vx2dSelfIntersectionChecker.h>
#include <cadcam/curves/kindofcurve.h>
#include <cadcam/curves/making/flattening.h>
#include <cadcam/curves/visitgeometry.h>
#include <cadcam/curves/vx2dArc.h>
#include <cadcam/curves/vx2dPoint.h>
#include <cadcam/polygons/orienting.h>
#include <cadcam/profiles/profilesteps.h>
#include <cadcam/values/tolerances.h>

#include <algorithm>
#include <cmath>

namespace cadcam::vxRevolvedProfileValidation
{
namespace
{

using Contour = vx2dContour<double>;
using Curve = vx2dGeometry<double>;
using Point = vxTPoint2d<double>;
using PolyLine = vx2dPolyLine<double>;

using namespace vxRevolvedProfileNormalization;

// The visitor that fits the element's type best answers: the kind sought gives true, a contour is
// searched in turn, and everything else gives false.
template <class Kind>
bool Contains(const Contour& contour)
{
    return std::ranges::any_of(contour.GetElements(),
                               [](const Contour::Element& element)
                               {
                                   return VisitGeometry(
                                       *element,
                                       [](const Kind&) { return true; },
                                       [](const Contour& inner) { return Contains<Kind>(inner); },
                                       [](const Curve&) { return false; });
                               });
}

PolyLine ToPolyLine(const Contour& profile)
{
    if (ContainsPoints(profile))
        return PolygonizeProfile(vx2dContourGapCloser::CloseGaps(profile, ProfileGap, true));
    return PolygonizeProfile(profile);
}

/// Leads from the end over to an upright line, along it, and back to the start.
PolyLine CloseAlong(double x, PolyLine polyLine)
{
    std::vector<Point>& points = polyLine.GetPoints();
    if (points.empty() || polyLine.IsClosed())
        return polyLine;

    // Copied before the loop, since adding corners changes what back() is and may move the points
    // in memory.
    const Point ends[] = {points.back(), points.front()};
    for (const Point& end : ends)
    {
        const Point corner{x, end.y};
        // No corner is needed for an end that is on the line already, or where the last point is
        // the same. From (2, 0) to (3, 8) with x = 0, this adds (0, 8) and then (0, 0), and
        // closing leads back to (2, 0).
        if (std::abs(end.x - x) > ProfileGap && GetSquaredLength(corner - points.back()) > Rounding * Rounding)
            points.push_back(corner);
    }
    polyLine.Close();
    return polyLine;
}

/// Expects at least one point.
bool IsReversed(const PolyLine& polyLine)
{
    const std::vector<Point>& points = polyLine.GetPoints();
    if (points.size() > 2)
    {
        // Lies at least 1 left of the profile, so that one along the axis has an area as well:
        // leading up from 0 to 10 it gets 10, leading down -10. A polyline that is closed already
        // keeps its own area.
        const double left = std::min(polyLine.GetBoundingBox().min.x - 1, -1.0);
        return GetSignedArea(CloseAlong(left, polyLine)) < double(-1e-6F);
    }
    // A single line is right only when it leads outwards and up, or inwards and down.
    const Point way = points.back() - points.front();
    // So (5, 5) and (-5, -5) are right, while (5, -5) and (-5, 5) are reversed.
    return (way.x >= -Rounding && way.y <= Rounding) || (way.x <= Rounding && way.y >= -Rounding);
}

bool IsCorrectlyOriented(const Contour& profile)
{
    const PolyLine polyLine = ToPolyLine(profile);
    const std::size_t count = polyLine.GetPoints().size();
    // A single point has no direction and passes. Without points the answer is false, and
    // IsReversed isn't asked.
    return count == 1 || (count > 1 && !IsReversed(polyLine));
}

/// Whether the shorter line leads no further away from the longer one than the tolerance.
bool AreParallelLines(const Curve& first, const Curve& second, double tolerance)
{
    if (!vxGeometryUtils::IsLine(first) || !vxGeometryUtils::IsLine(second))
        return false;
    const Point way = first.GetEndPoint() - first.GetStartPoint();
    const Point nextWay = second.GetEndPoint() - second.GetStartPoint();
    // The cross product divided by the longer length is how far the shorter line leads aside. For
    // (10, 0) and (3, 0.02) it is 0.2 / 10 = 0.02, too much for a tolerance of 0.01. Lines that
    // fold back count as parallel, and so does one without length.
    return std::abs(Cross(way, nextWay)) <= tolerance * std::max(GetLength(way), GetLength(nextWay));
}

bool HasParallelNeighbours(const Contour& profile, double tolerance)
{
    const auto areParallel = [&](const Contour::Element& element, const Contour::Element& next)
    { return AreParallelLines(*element, *next, tolerance); };
    const auto& elements = profile.GetElements();
    return std::ranges::adjacent_find(elements, areParallel) != elements.end();
}

bool HasNormedEnds(const Contour& profile, double tolerance)
{
    if (profile.IsClosed())
        return !HasAxisSegment(profile, tolerance) && FindLeftmostStart(profile, VerticalEnd::Bottom, tolerance) == 0;

    const Point start = profile.GetStartPoint();
    const Point end = profile.GetEndPoint();
    // The end must be higher by more than the tolerance, so a profile that leads down, or ends
    // where it began, isn't normed.
    return std::abs(start.x) <= tolerance && std::abs(end.x) <= tolerance && end.y > start.y + tolerance;
}

} // namespace

bool IsNormedProfile(const Contour& profile, double tolerance)
{
    // The empty profile is accepted first, because the checks of the ends need elements. Contours
    // inside are ruled out before the neighbours are compared, since that looks only at the outer
    // elements.
    return profile.GetElements().empty() ||
           (!IsSelfIntersecting(profile) && !ContainsContainers(profile) && !ExtendsLeftOfAxis(profile, tolerance) &&
            IsWellConnected(profile, tolerance) && !HasParallelNeighbours(profile, tolerance) &&
            IsCorrectlyOriented(profile) && HasNormedEnds(profile, tolerance));
}

bool IsSelfIntersecting(const Contour& profile)
{
    if (IsAscending(profile) || !HasEnclosedArea(profile)) // as nearly all outlines of tools are
        return false;
    // Works on a flattened copy whose small gaps are closed, so the caller's profile stays as it
    // is. The check itself sees a polygon in place of the arcs.
    Contour cleaned = vx2dContourGapCloser::CloseGaps(vx2dContourUtils::FlattenContour(profile), ProfileGap, true);
    Simplify(cleaned, ProfileGap, Shrinking::Allowed);
    return vx2dSelfIntersectionChecker::HasSelfIntersection(PolygonizeProfile(cleaned));
}

bool HasEnclosedArea(const Contour& profile)
{
    const PolyLine polyLine = CloseAlong(0, ToPolyLine(profile));
    const std::vector<Point>& points = polyLine.GetPoints();
    if (points.size() < 2)
        return false;

    // Adds the sizes without their signs, so that ways up and back don't cancel: from (2, 0) to
    // (2, 8) and back gives 8 + 8 = 16. A profile on the axis gives 0.
    double area = 0;
    for (std::size_t next = 1; next < points.size(); ++next)
        area += std::abs(Cross(points[next - 1], points[next])) / 2;
    return area > Rounding;
}

bool IsWellConnected(const Contour& profile, double tolerance)
{
    if (!profile.IsValid(0))
        return false;
    const Point gap = profile.GetStartPoint() - profile.GetEndPoint();
    // Ends that nearly meet are neither closed nor open. With a tolerance of 0.01, a gap of 0 or
    // 0.5 is fine, one of 0.005 isn't.
    return gap == Point{} || GetSquaredLength(gap) > tolerance * tolerance;
}

bool NeedsReversal(const Contour& profile)
{
    const PolyLine polyLine = ToPolyLine(profile);
    // IsReversed needs a point, so a profile without points is never reversed.
    return !polyLine.GetPoints().empty() && IsReversed(polyLine);
}

bool IsAscending(const Contour& profile)
{
    if (!profile.IsValid(0) || ContainsContainers(profile))
        return false;
    const auto isAscending = [](const Contour::Element& element)
    {
        const vx2dBoundingBox<double> box = element->GetBoundingBox();
        // Compares with the box and not just the ends, so that an arc which dips below its start
        // or rises above its end is found.
        return element->GetStartPoint().y <= box.min.y && element->GetEndPoint().y >= box.max.y;
    };
    const auto areLevel = [](const Contour::Element& element, const Contour::Element& next)
    { return element->GetStartPoint().y == next->GetEndPoint().y; };
    const auto& elements = profile.GetElements();
    return std::ranges::all_of(elements, isAscending) &&
           std::ranges::adjacent_find(elements, areLevel) == elements.end();
}

bool IsDescending(const Contour& profile)
{
    // Looks only at the ends of the elements. Level ones pass, and so does an empty profile.
    // Whether the elements join isn't checked; FixOrientation asks for that first.
    return std::ranges::all_of(profile.GetElements(),
                               [](const Contour::Element& element)
                               {
                                   const Point start = element->GetStartPoint();
                                   const Point end = element->GetEndPoint();
                                   return start.x >= 0 && end.x >= 0 && end.y - Rounding <= start.y;
                               });
}

bool ExtendsLeftOfAxis(const Contour& profile, double tolerance)
{
    return profile.GetBoundingBox().min.x < -tolerance;
}

bool HasAxisSegment(const Contour& profile, double tolerance)
{
    // Written so that a value which is not a number gives false, too. It also spares most profiles
    // the flattened copy.
    if (!(std::abs(profile.GetBoundingBox().min.x) <= tolerance))
        return false;
    const Contour flat = vx2dContourUtils::FlattenContour(profile);
    return std::ranges::any_of(flat.GetElements(),
                               [&](const Contour::Element& element) { return IsAxisLine(*element, tolerance); });
}

bool IsAxisLine(const Curve& curve, double tolerance)
{
    // The direction doesn't matter: with a tolerance of 0.01, a level line from x = 0 to 0.005
    // counts as well.
    return vxGeometryUtils::IsLine(curve) && std::abs(curve.GetStartPoint().x) <= tolerance &&
           std::abs(curve.GetEndPoint().x) <= tolerance;
}

bool ContainsPoints(const Contour& profile)
{
    return Contains<vx2dPoint<double>>(profile);
}

bool ContainsArcs(const Contour& profile)
{
    return Contains<vx2dArc<double>>(profile);
}

bool ContainsContainers(const Contour& profile)
{
    // The outer elements are enough, as whatever is nested deeper lies in one of them.
    return std::ranges::any_of(
        profile.GetElements(),
        [](const Contour::Element& element)
        { return vxGeometryUtils::IsGeometry<Contour>(*element) || vxGeometryUtils::IsGeometry<PolyLine>(*element); });
}

} // namespace cadcam::vxRevolvedProfileValidation
