/*
 * Intersects two segments, a segment and an arc, or two arcs, and gives each meeting as a
 * parameter on either curve and a point. Pairs with an arc first go through
 * IntersectWithoutLength, then calculate points on the whole circle and keep those whose
 * parameters lie from 0 to 1 on both curves. For two segments IsIntersect decides first whether
 * they meet, and the place is then calculated with more effort the less the two results agree.
 * Curves that don't meet give an empty list.
 */
#include <cadcam/curves/meeting/intersectpairs.h>

#include <cadcam/curves/measuring/vxGeometryEvaluator.h>
#include <cadcam/curves/measuring/vxMinSquaredDistance.h>
#include <cadcam/curves/meeting/quadratic.h>
#include <cadcam/values/tolerances.h>
#include <cadcam/values/vectors.h>

#include <algorithm>
#include <cmath>
#include <limits>
#include <tuple>
#include <utility>

namespace cadcam::vxIsIntersect
{
namespace
{

using Arc = vx2dArc<double>;
using Line = vx2dLine<double>;
using vxGeometryEvaluator::GetProjectionPointParameter;

constexpr double Epsilon = std::numeric_limits<double>::epsilon();

// Both ends belong to the curve, without a tolerance; NaN doesn't.
bool IsOnCurve(double parameter) noexcept
{
    return parameter >= 0 && parameter <= 1;
}

/// A curve without length is a point, and may lie on the other one.
template <class First, class Second>
std::optional<IntersectionPoint> IntersectWithoutLength(const First& first, const Second& second)
{
    const auto getParameter = [](const auto& curve, const Point& point) -> std::optional<double>
    {
        // The point must be closer than Rounding and also project between the ends.
        if (vxMinSquaredDistance::Calculate(point, curve).squaredDistance >= Rounding * Rounding)
            return std::nullopt;
        const double parameter = GetProjectionPointParameter(curve, point);
        return IsOnCurve(parameter) ? std::optional(parameter) : std::nullopt;
    };

    const bool isFirstPoint = IsZeroLength(first);
    const bool isSecondPoint = IsZeroLength(second);
    const Point point1 = first.GetStartPoint();
    const Point point2 = second.GetStartPoint();
    if (isFirstPoint && isSecondPoint)
    {
        if (GetSquaredLength(point2 - point1) <= Rounding * Rounding)
            return IntersectionPoint{0, 0, point1};
    }
    else if (isFirstPoint)
    {
        if (const auto parameter = getParameter(second, point1))
            return IntersectionPoint{0, *parameter, point1};
    }
    else if (isSecondPoint)
    {
        if (const auto parameter = getParameter(first, point2))
            return IntersectionPoint{*parameter, 0, point2};
    }
    // Curves that both have a length end up here too, so an empty result doesn't mean that they
    // miss each other.
    return std::nullopt;
}

// At 1 the sum may miss the end by rounding: from 1e16 to 1 it gives 0.
Point GetPointOn(const Point& start, const Point& end, double parameter) noexcept
{
    return parameter == 1 ? end : parameter * (end - start) + start;
}

/// Segments on one line meet in a segment, whose ends are among theirs. One without length meets the other only in
/// itself, though every point has a parameter on it.
Intersections IntersectOnOneLine(const Line& first, const Line& second)
{
    const Point a = first.GetStartPoint();
    const Point b = first.GetEndPoint();
    const Point c = second.GetStartPoint();
    const Point d = second.GetEndPoint();
    // On the x axis, 0 to 2 and 1 to 3 give first 2, with the parameters 1 and 0.5, and then 1,
    // with 0.5 and 0. An end that both segments share is in the list twice and is found twice.
    std::vector<Point> ends = {a, b, c, d};
    if (a == b || c == d)
        ends = {a == b ? a : c};

    Intersections found;
    for (const Point& end : ends)
    {
        const double param1 = GetProjectionPointParameter(first, end);
        const double param2 = GetProjectionPointParameter(second, end);
        if (IsOnCurve(param1) && IsOnCurve(param2))
            found.push_back({param1, param2, end});
    }
    return found;
}

/// For segments that meet at so small an angle that each calculates another point: only their parts near the meeting
/// are intersected, where the numbers are smaller.
IntersectionPoint IntersectNearby(const Line& first, const Line& second, const IntersectionPoint& guess,
                                  double squaredGap)
{
    constexpr double FarApart = 1e-6;
    const double length1 = first.GetLength();
    const double length2 = second.GetLength();
    // A segment is cut when it is at least 100 times as long as the other: of lengths 1000 and 5
    // only the first is cut, as 5 isn't more than 10. Segments of similar length are both cut, but
    // only when their points are more than FarApart from each other.
    bool isFirstWhole = length2 > length1 * 0.01;
    bool isSecondWhole = length1 > length2 * 0.01;
    if (isFirstWhole && isSecondWhole && squaredGap > FarApart * FarApart)
        isFirstWhole = isSecondWhole = false;
    const auto cut = [](const Line& line, double parameter)
    {
        const Point start = line.GetStartPoint();
        const Point end = line.GetEndPoint();
        // The part reaches a hundredth of the length to either side but not past the ends, so
        // 0.995 gives 0.985 to 1.
        return Line(GetPointOn(start, end, std::max(0.0, parameter - 0.01)),
                    GetPointOn(start, end, std::min(1.0, parameter + 0.01)));
    };
    const Line part1 = isFirstWhole ? first : cut(first, guess.param1);
    const Line part2 = isSecondWhole ? second : cut(second, guess.param2);

    const Point start = part1.GetStartPoint();
    const Point end = part1.GetEndPoint();
    const double parameter = GetSegmentIntersectionParameter(start, end, part2.GetStartPoint(), part2.GetEndPoint());
    const Point point = GetPointOn(start, end, parameter);
    // The parameter above belongs to the part, so both are taken anew from the whole segments.
    return {GetProjectionPointParameter(first, point), GetProjectionPointParameter(second, point), point};
}

/// An order of arcs that doesn't depend on which one the caller names first.
auto GetRank(const Arc& arc) noexcept
{
    // Arcs of equal rank have all five values in common, so their order makes no difference.
    return std::tuple(arc.GetCenter().y, arc.GetCenter().x, arc.GetRadius(), arc.GetStartAngle(), arc.GetSweepAngle());
}

/// Both points where the circles meet; none for circles about one centre.
std::vector<Point> IntersectCircles(const Arc& first, const Arc& second)
{
    const double radius1 = first.GetRadius();
    const double radius2 = second.GetRadius();
    const Point between = second.GetCenter() - first.GetCenter();
    const double distance = GetLength(between);
    const double tolerance = RelativeRounding * std::max(GetScale(first), GetScale(second));
    // The circles are too far apart, one lies within the other, or they share a centre. The last
    // test also keeps the division by distance below from being by 0.
    if (distance > radius1 + radius2 + tolerance || std::abs(radius1 - radius2) - tolerance > distance ||
        distance <= tolerance)
        return {};

    // The chord through both points is perpendicular to the line through the centres.
    // Nearly the same circles that touch but for rounding would have it far outside.
    const double toChord =
        std::clamp((distance * distance + radius1 * radius1 - radius2 * radius2) / (distance * 2), -radius1, radius1);
    // Radius 5 about (0, 0) and about (6, 0) gives toChord 3, halfChord 4 and the points (3, 4)
    // and (3, -4). The clamp above keeps this square from being negative.
    const double squaredHalfChord = radius1 * radius1 - toChord * toChord;
    // A chord this short counts as a touch, and both points become the same.
    const double halfChord = squaredHalfChord <= Rounding * Rounding ? 0 : std::sqrt(squaredHalfChord);
    const Point direction = GetNormalized(between);
    const Point onChord = first.GetCenter() + toChord * direction;
    const Point offset = halfChord * Point{-direction.y, direction.x};
    return {onChord + offset, onChord - offset};
}

/// Where the line meets the whole circle, as parameters on the line; nothing when it all but touches it.
std::vector<double> IntersectCircle(const Line& line, const Arc& arc)
{
    // Putting start + x * direction into the equation of the circle gives a quadratic equation in
    // x. From (-10, 0) to (10, 0) with radius 5 about (0, 0), the coefficients are 400, -400 and
    // 75, and the roots 0.75 and 0.25.
    const Point direction = line.GetEndPoint() - line.GetStartPoint();
    const Point fromCentre = line.GetStartPoint() - arc.GetCenter();
    const auto [kind, x1, x2] = SolveQuadratic({GetSquaredLength(direction),
                                                2 * Dot(fromCentre, direction),
                                                GetSquaredLength(fromCentre) - arc.GetRadius() * arc.GetRadius()});
    if (kind == QuadraticRoots::NoSolution || kind == QuadraticRoots::NoRealRoots)
        return {};

    const double rounding = Epsilon * std::max(GetScale(line), GetScale(arc));
    const double chord = line.GetLength() * (x1 - x2);
    // Squares the chord that a circle larger by the rounding e cuts from a line touching this one:
    // half of it squared is (r + e)^2 - r^2 = e * (2r + e). A shorter chord can't be told from a
    // touch, and IntersectLineArc then tries GetTouchingPoint.
    const double smallestSquaredChord = (arc.GetRadius() * 2 + rounding) * (rounding * 4);
    if (kind != QuadraticRoots::DoubleRoot && chord * chord < smallestSquaredChord)
        return {};
    return {x1, x2};
}

/// The point of the line that is nearest to the centre, when it lies on both curves but for rounding.
std::optional<IntersectionPoint> GetTouchingPoint(const Line& line, const Arc& arc)
{
    const Point& centre = arc.GetCenter();
    const Point nearest = vxGeometryEvaluator::GetProjectionPoint(line, centre);
    const double tolerance =
        Epsilon * std::max({std::abs(nearest.x), std::abs(nearest.y), std::abs(centre.x), std::abs(centre.y)});
    // The projection may lie beyond an end of the line or outside the sweep of the arc; measuring
    // to both curves rules that out.
    const auto onLine = vxMinSquaredDistance::Calculate(nearest, line);
    const auto onArc = vxMinSquaredDistance::Calculate(nearest, arc);
    const auto isNear = [tolerance](const auto& found)
    { return std::sqrt(std::max(0.0, found.squaredDistance)) <= tolerance; };
    if (!isNear(onLine) || !isNear(onArc))
        return std::nullopt;
    return IntersectionPoint{onLine.parameter, onArc.parameter, nearest};
}

} // namespace

Intersections IntersectLineLine(const Line& first, const Line& second)
{
    const Point a = first.GetStartPoint();
    const Point b = first.GetEndPoint();
    const Point c = second.GetStartPoint();
    const Point d = second.GetEndPoint();
    // This alone decides whether the segments meet; what follows only looks for the place.
    if (!IsIntersect(a, b, c, d))
        return {};
    if (Cross(b - a, d - c) == 0)
        return IntersectOnOneLine(first, second);

    // Each segment gives its own result, so the gap between the two points shows how far rounding
    // has moved them.
    const double param1 = GetSegmentIntersectionParameter(a, b, c, d);
    const double param2 = GetSegmentIntersectionParameter(c, d, a, b);
    const Point point1 = GetPointOn(a, b, param1);
    const Point point2 = GetPointOn(c, d, param2);
    const double squaredGap = GetSquaredLength(point2 - point1);
    if (squaredGap <= Rounding * Rounding)
        return {{param1, param2, point1}};

    const bool isFirstOnBoth = vxGeometryEvaluator::IsPointOnGeometry(second, point1, Rounding);
    const bool isSecondOnBoth = vxGeometryEvaluator::IsPointOnGeometry(first, point2, Rounding);
    // When just one of the points lies on both segments, it is the better one. With both or
    // neither, this test can't choose.
    if (isFirstOnBoth != isSecondOnBoth)
        return {{param1, param2, isFirstOnBoth ? point1 : point2}};
    return {IntersectNearby(first, second, {param1, param2, point1}, squaredGap)};
}

Intersections IntersectLineArc(const Line& line, const Arc& arc)
{
    if (const auto found = IntersectWithoutLength(line, arc))
        return {*found};

    Intersections found;
    if (!IsZeroLength(arc, 0)) // else no point has a parameter on it
        for (const double onLine : IntersectCircle(line, arc))
        {
            if (!IsOnCurve(onLine))
                continue;
            const Point point = vxGeometryEvaluator::GetPointFromParameter(line, onLine);
            // The root belongs to the whole circle, so the sweep of the arc still has to be
            // checked.
            const double onArc = GetProjectionPointParameter(arc, point);
            if (IsOnCurve(onArc))
                found.push_back({onLine, onArc, point});
        }
    // This also runs when the circle was met, but outside the line or the arc, as rounding may
    // have moved a touch just beyond an end.
    if (found.empty())
        if (const auto touching = GetTouchingPoint(line, arc))
            found.push_back(*touching);
    return found;
}

Intersections IntersectArcArc(const Arc& first, const Arc& second)
{
    if (const auto found = IntersectWithoutLength(first, second))
        return {*found};
    if (IsZeroLength(first, 0) || IsZeroLength(second, 0))
        return {};
    // Rounding depends on which arc comes first, so the lower rank always goes second. The inner
    // call finds the ranks in order and goes on, so there is at most one such call. Only the
    // parameters have to be swapped back.
    if (GetRank(first) < GetRank(second))
        return SwapParameters(IntersectArcArc(second, first));

    Intersections found;
    for (const Point& point : IntersectCircles(first, second))
    {
        const double param1 = GetProjectionPointParameter(first, point);
        const double param2 = GetProjectionPointParameter(second, point);
        if (IsOnCurve(param1) && IsOnCurve(param2))
            found.push_back({param1, param2, point});
    }
    return found;
}

// A curve of length exactly 0 offers nothing to measure along, so its start stands for it.
double GetParameter(const vx2dGeometry<double>& curve, const Point& point)
{
    return IsZeroLength(curve, 0) ? 0 : vxGeometryEvaluator::GetParameterFromPoint(curve, point);
}

// Works on its own copy and leaves the points and their order alone.
Intersections SwapParameters(Intersections intersections) noexcept
{
    for (IntersectionPoint& intersection : intersections)
        std::swap(intersection.param1, intersection.param2);
    return intersections;
}

} // namespace cadcam::vxIsIntersect
