/*
 * Converts between parameters and points of curves in both directions. Lines and arcs are
 * calculated directly, while contours and polylines are walked part by part, adding up lengths
 * until the right part is found, which then answers for itself and may be a contour again. In both
 * directions the second half of a chain is measured from its end. A point must lie on the curve to
 * get a parameter. That test uses vxMinSquaredDistance, which calls back here for points of arcs,
 * so finding a point from a parameter must not depend on distances.
 */
#include <cadcam/curves/measuring/vxGeometryEvaluator.h>

#include <cadcam/curves/measuring/vxMinSquaredDistance.h>
#include <cadcam/curves/visitgeometry.h>
#include <cadcam/errors/raising.h>
#include <cadcam/values/tolerances.h>
#include <cadcam/values/vectors.h>

#include <misc/numbers/angles.h>
#include <misc/numbers/fasttrigonometry.h>

#include <algorithm>
#include <cmath>
#include <limits>
#include <ranges>
#include <string>

namespace cadcam::vxGeometryEvaluator
{
namespace
{

[[noreturn]] void ThrowFrom(std::u16string_view operation, std::u16string_view message)
{
    ThrowAt(std::u16string(u"cadcam::vxGeometryEvaluator::").append(operation), message);
}

[[noreturn]] void ThrowZeroLength(std::u16string_view operation)
{
    ThrowFrom(operation, u"Impossible to evaluate zero-length geometry.");
}

[[noreturn]] void ThrowNotOnGeometry(std::u16string_view operation)
{
    ThrowFrom(operation, u"Point is not on the given geometry.");
}

// Lets a parameter pass that rounding has pushed a trace over either end. One that is no number
// fails.
bool IsInRange(double parameter)
{
    return parameter + Rounding >= 0 && 1 + Rounding >= parameter;
}

/// The tolerance, as coordinates of this size need it.
double GetReach(const Point& point, double tolerance)
{
    // Never less than the tolerance itself: 0.001 stays 0.001 at (0.5, 0), and becomes 0.5 at
    // (500, 20).
    return tolerance * std::max({1.0, std::abs(point.x), std::abs(point.y)});
}

/// The point, turned about the centre. What is added to it is small for small angles, so that points near the end of an
/// arc are as exact as the end itself.
Point Turn(const Point& point, const Point& centre, double degrees)
{
    const Point arm = point - centre;
    const auto [sine, cosine] = misc::FastSinCos(degrees * misc::RadiansPerDegree);
    // The sum in braces is the turned arm minus the arm. The point (2, 0) about (1, 0) by 90
    // degrees has the arm (1, 0), gets (-1, 1) added and arrives at (1, 1).
    return point + Point{arm.x * cosine - arm.y * sine - arm.x, arm.x * sine + arm.y * cosine - arm.y};
}

// The end of a chain where a walk begins. Lengths and shares in that walk count from there.
enum class From
{
    Start,
    End
};

/// The curves of a contour or the lines of a polyline, to go along them from either end.
auto GetParts(const vx2dContour<double>& contour)
{
    // The return type has to be spelled out. Without it the lambda would return the element by
    // value instead of a reference to it.
    const auto getCurve = [](const vx2dContour<double>::Element& element) -> const vx2dGeometry<double>&
    { return *element; };
    return std::views::transform(contour.GetElements(), getCurve);
}
auto GetParts(const vx2dPolyLine<double>& polyLine)
{
    return polyLine.GetLines();
}

// Reversing changes only the order of the parts. Each part still runs from its own start to its
// own end, so functions that walk from the end must flip the parameters within a part. The
// function is called with one of two range types and must return the same type for both.
template <class Chain, class Function>
auto CallWithParts(const Chain& chain, From from, Function function)
{
    return from == From::Start ? function(GetParts(chain)) : function(GetParts(chain) | std::views::reverse);
}

std::u16string_view GetWalkName(const vx2dContour<double>&, From from)
{
    return from == From::Start ? u"GetContPointFromParameterFromStartTemplate"
                               : u"GetContPointFromParameterFromEndTemplate";
}
std::u16string_view GetWalkName(const vx2dPolyLine<double>&, From)
{
    return u"GetPolyPointFromParameterFromStartOrEndTemplate";
}

std::u16string_view GetMeasuringName(const vx2dContour<double>&, From from)
{
    return from == From::Start ? u"GetContourLengthFromStartToPointTemplate"
                               : u"GetContourLengthFromEndToPointTemplate";
}
std::u16string_view GetMeasuringName(const vx2dPolyLine<double>&, From)
{
    return u"GetPolyLengthFromStartOrEndToPointTemplate";
}

template <class Chain>
Point GetPointOnChain(const Chain& chain, double parameter)
{
    const From from = parameter < 0.5 ? From::Start : From::End;
    // The share of the way from the chosen end: 0.9 becomes 0.1 from the end. A parameter of 1.2
    // becomes -0.2 and is refused just as -0.2 is from the start.
    const double share = from == From::Start ? parameter : 1 - parameter;
    if (!IsInRange(share))
        ThrowFrom(GetWalkName(chain, from), u"Param should be within [0, 1] range");
    // Covers the exact ends and shares that lie below 0 by no more than Rounding.
    if (share <= 0)
        return from == From::Start ? chain.GetStartPoint() : chain.GetEndPoint();

    // With parts of length 2 and 6 and the parameter 0.9, the walk goes 0.8 back from the end. The
    // last part is hit at 0.8 / 6 from its end, so it is asked for the point at 1 - 0.8 / 6.
    const double way = chain.GetLength() * share;
    const auto find = [&](auto&& parts) -> Point
    {
        double before = 0;
        for (const auto& part : parts)
        {
            const double length = part.GetLength();
            // Both bounds have some slack, so that rounding in the added lengths can't let the way
            // fall between two parts. The clamp below takes the slack out again. Parts without
            // length are passed over, since the share is divided by the length.
            if (length > 0 && before <= way + Rounding && way <= before + length + Rounding)
            {
                const double local = std::clamp((way - before) / length, 0.0, 1.0);
                return GetPointFromParameter(part, from == From::Start ? local : 1 - local);
            }
            before += length;
        }
        ThrowFrom(GetWalkName(chain, from), u"Calculation failed"); // lengths that are no numbers
    };
    return CallWithParts(chain, from, find);
}

double GetShareToPoint(const vx2dLine<double>& line, const Point& point, From from)
{
    // A parameter counts from the start of the line, also when the walk comes from the other end,
    // so it is turned round for that case.
    const double parameter = GetParameterFromPoint(line, point);
    return from == From::Start ? parameter : 1 - parameter;
}
double GetShareToPoint(const vx2dGeometry<double>& curve, const Point& point, From from)
{
    if (from == From::Start)
        return GetParameterFromPoint(curve, point);
    // A point within Rounding of an end counts as that end, which gives a share of exactly 0 or 1.
    const auto isNear = [&](const Point& end) { return GetSquaredLength(point - end) <= Rounding * Rounding; };
    if (isNear(curve.GetStartPoint()))
        return 1;
    if (isNear(curve.GetEndPoint()))
        return 0;
    return 1 - GetParameterFromPoint(curve, point);
}

/// The way along the chain from one of its ends to where it first meets the point.
template <class Chain>
double GetLengthToPoint(const Chain& chain, const Point& point, From from)
{
    const auto measure = [&](auto&& parts)
    {
        double before = 0;
        for (const auto& part : parts)
        {
            const double length = part.GetLength();
            // The first part that holds the point ends the walk. With parts of length 2 and 6 and
            // the point in the middle of the second, this gives 2 + 0.5 * 6 = 5 from the start and
            // 0.5 * 6 = 3 from the end. A part without length adds nothing of its own.
            if (IsPointOnGeometry(part, point))
                return length > 0 ? before + GetShareToPoint(part, point, from) * length : before;
            before += length;
        }
        ThrowNotOnGeometry(GetMeasuringName(chain, from));
    };
    return CallWithParts(chain, from, measure);
}

template <class Chain>
double GetParameterOnChain(const Chain& chain, const Point& point)
{
    const double length = chain.GetLength();
    // The length isn't zero here, as GetParameterFromPoint has refused such curves before.
    const double parameter = GetLengthToPoint(chain, point, From::Start) / length;
    // In the second half the way is measured again from the end, as GetPointOnChain does. For 5 of
    // 8 the first walk gives 0.625 and the second 1 - 3 / 8, the same. The two can differ when the
    // chain meets the point more than once.
    return parameter < 0.5 ? parameter : 1 - GetLengthToPoint(chain, point, From::End) / length;
}

template <class Curve>
double GetParameterOnCurve(const Curve& curve, const Point& point)
{
    if (!IsPointOnGeometry(curve, point))
        ThrowNotOnGeometry(u"GetParameterFromPointTemplate");
    // The end points are compared before projecting, because the division in a projection could
    // miss 0 or 1 by a trace.
    const std::optional<double> end = IsStartOrEndPoint(curve, point);
    return end ? *end : GetProjectionPointParameter(curve, point);
}

} // namespace

Point GetPointFromParameter(const vx2dGeometry<double>& curve, double parameter)
{
    // The tolerance of 0 refuses only curves without any length. Very short ones are still
    // evaluated.
    if (IsZeroLength(curve, 0))
        ThrowZeroLength(u"GetPointFromParameter");
    if (parameter == 0)
        return curve.GetStartPoint();
    if (parameter == 1)
        return curve.GetEndPoint();
    // The handlers know the kind, so for lines and arcs the calls go to the overloads below and
    // not back into this function.
    return VisitGeometry(
        curve,
        [&](const vx2dLine<double>& line) { return GetPointFromParameter(line, parameter); },
        [&](const vx2dArc<double>& arc) { return GetPointFromParameter(arc, parameter); },
        [&](const vx2dPolyLine<double>& polyLine) { return GetPointOnChain(polyLine, parameter); },
        [&](const vx2dContour<double>& contour) { return GetPointOnChain(contour, parameter); });
}

Point GetPointFromParameter(const vx2dLine<double>& line, double parameter)
{
    // Without length there is no direction in which to prolong the line, whereas within the range
    // the formula below simply gives its point.
    if (!IsInRange(parameter) && IsZeroLength(line, 0))
        ThrowZeroLength(u"GetPointFromParameter");
    // The weights add up to 1, and each end has the weight 0 at the other. From (0, 0) to (4, 0)
    // the parameter 1.5 gives (6, 0).
    return parameter * line.GetEndPoint() + (1 - parameter) * line.GetStartPoint();
}

Point GetPointFromParameter(const vx2dArc<double>& arc, double parameter)
{
    if (!IsInRange(parameter) && IsZeroLength(arc, 0))
        ThrowZeroLength(u"GetPointFromParameter");
    if (parameter == 0)
        return arc.GetStartPoint();
    if (parameter == 1)
        return arc.GetEndPoint();
    // Turns from the nearer end, which keeps the angle small close to either of them. With a sweep
    // of 90 degrees, 0.75 turns the end point back by 22.5 degrees.
    return parameter < 0.5 ? Turn(arc.GetStartPoint(), arc.GetCenter(), arc.GetSweepAngle() * parameter)
                           : Turn(arc.GetEndPoint(), arc.GetCenter(), arc.GetSweepAngle() * (parameter - 1));
}

double GetParameterFromPoint(const vx2dGeometry<double>& curve, const Point& point)
{
    if (IsZeroLength(curve, 0))
        ThrowZeroLength(u"GetParameterFromPoint");
    if (const std::optional<double> end = IsStartOrEndPoint(curve, point))
        return *end;
    return VisitGeometry(
        curve,
        [&](const vx2dLine<double>& line) { return GetParameterFromPoint(line, point); },
        [&](const vx2dArc<double>& arc) { return GetParameterFromPoint(arc, point); },
        [&](const vx2dPolyLine<double>& polyLine) { return GetParameterOnChain(polyLine, point); },
        [&](const vx2dContour<double>& contour) { return GetParameterOnChain(contour, point); });
}

double GetParameterFromPoint(const vx2dLine<double>& line, const Point& point)
{
    return GetParameterOnCurve(line, point);
}

double GetParameterFromPoint(const vx2dArc<double>& arc, const Point& point)
{
    const double parameter = GetParameterOnCurve(arc, point);
    if (IsInRange(parameter))
        return parameter;
    // A trace beyond one of the ends, since the point lies on the arc. The circle begins anew at this parameter.
    const double fullTurn = 360 / std::abs(arc.GetSweepAngle());
    // A sweep of 90 degrees makes a full turn 4. A point just before the start gets about 3.999
    // and is nearer to 4, so it counts as 0; 1.001 is nearer to 1 and counts as 1.
    return parameter - 1 <= fullTurn - parameter ? 1 : 0;
}

double GetProjectionPointParameter(const Point& start, const Point& end, const Point& point)
{
    const Point way = end - start;
    const double squaredLength = GetSquaredLength(way);
    // For the line from (0, 0) to (4, 0) and the point (1, 3) this is 4 / 16 = 0.25. The result
    // isn't limited to 0 to 1.
    return squaredLength == 0 ? 0 : Dot(point - start, way) / squaredLength;
}

double GetProjectionPointParameter(const vx2dLine<double>& line, const Point& point)
{
    return GetProjectionPointParameter(line.GetStartPoint(), line.GetEndPoint(), point);
}

double GetProjectionPointParameter(const vx2dArc<double>& arc, const Point& point)
{
    if (IsZeroLength(arc, 0))
        ThrowZeroLength(u"GetProjectionPointParameter");
    if (const std::optional<double> end = IsStartOrEndPoint(arc, point))
        return *end;
    const double sweep = arc.GetSweepAngle();
    double angle = GetAngleDeg(point - arc.GetCenter()) - GetAngleDeg(arc.GetStartPoint() - arc.GetCenter());
    // Adds one turn in the direction of the sweep, so that the angle has the same sign as the
    // sweep and the parameter doesn't become negative. A difference of -345 degrees with a sweep
    // of 20 becomes 15, which is 0.75.
    if (sweep > 0 ? angle < 0 : angle > 0)
        angle += std::copysign(360.0, sweep);
    return angle / sweep;
}

Point GetProjectionPoint(const vx2dLine<double>& line, const Point& point)
{
    return line.GetStartPoint() +
           GetProjectionPointParameter(line, point) * (line.GetEndPoint() - line.GetStartPoint());
}

bool IsPointOnGeometry(const vx2dGeometry<double>& curve, const Point& point, double tolerance)
{
    const double reach = GetReach(point, tolerance);
    return vxMinSquaredDistance::Calculate(point, curve).squaredDistance <= reach * reach;
}

bool IsPointOnGeometry(const vx2dGeometry<double>& curve, const Point& point)
{
    const double squaredDistance = vxMinSquaredDistance::Calculate(point, curve).squaredDistance;
    // The distance is calculated once and tested against two limits, of which one is enough. For a
    // curve with coordinates of 1e9 the second is about 8.9e-7.
    const auto isWithin = [&](double reach) { return squaredDistance <= reach * reach; };
    // Points near the origin can't lie as close to a curve with huge coordinates as their own coordinates ask for.
    return isWithin(GetReach(point, Rounding)) ||
           isWithin(4 * std::numeric_limits<double>::epsilon() * GetScale(curve));
}

std::optional<double> IsStartOrEndPoint(const vx2dGeometry<double>& curve, const Point& point)
{
    if (point == curve.GetStartPoint())
        return 0;
    if (point == curve.GetEndPoint())
        return 1;
    return std::nullopt;
}

} // namespace cadcam::vxGeometryEvaluator

namespace cadcam
{

bool IsZeroLength(const vx2dGeometry<double>& curve, double tolerance)
{
    return tolerance >= curve.GetLength();
}

bool IsLongerThan(const vx2dContour<double>& contour, double length, double tolerance)
{
    // An empty contour isn't longer than anything, not even than a negative length.
    return !contour.GetElements().empty() && contour.GetLength() > length + tolerance;
}

// For an arc this is an upper bound that ignores how far it sweeps: the centre (3, 4) and the
// radius 2 give 6, even if the arc doesn't get there. A contour takes the largest value of its
// elements, at any depth.
double GetScale(const vx2dGeometry<double>& curve)
{
    const auto getLargest = [](const vxTPoint2d<double>& point)
    { return std::max(std::abs(point.x), std::abs(point.y)); };
    return VisitGeometry(
        curve,
        [&](const vx2dPoint<double>& point) { return getLargest(point.GetPoint()); },
        [&](const vx2dLine<double>& line)
        { return std::max(getLargest(line.GetStartPoint()), getLargest(line.GetEndPoint())); },
        [&](const vx2dArc<double>& arc) { return getLargest(arc.GetCenter()) + arc.GetRadius(); },
        [&](const vx2dPolyLine<double>& polyLine)
        {
            double scale = 0;
            for (const vxTPoint2d<double>& point : polyLine.GetPoints())
                scale = std::max(scale, getLargest(point));
            return scale;
        },
        [](const vx2dContour<double>& contour)
        {
            double scale = 0;
            for (const auto& element : contour.GetElements())
                scale = std::max(scale, GetScale(*element));
            return scale;
        });
}

} // namespace cadcam
