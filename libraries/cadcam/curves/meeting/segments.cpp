#include <cadcam/curves/meeting/segments.h>

#include <cadcam/curves/measuring/vxGeometryEvaluator.h>
#include <cadcam/curves/measuring/vxMinSquaredDistance.h>
#include <cadcam/values/tolerances.h>

#include <algorithm>
#include <cmath>

namespace cadcam::vxIsIntersect
{
namespace
{

/// On which side of a line through c and d the ends of the segment from a to b lie, and how far, as fractions of the
/// denominator. The segment crosses the line where startSide / denominator of it is behind.
struct Sides
{
    double denominator;
    double startSide;
    double endSide; ///< startSide - denominator but for rounding
};

/// Ends that lie on c or d, or on the line, give exact numbers, so that a contact there is never missed.
Sides GetSides(const Point& a, const Point& b, const Point& c, const Point& d) noexcept
{
    const Point line = d - c;
    const auto getSide = [&line](const Point& point, const Point& onLine) { return Cross(point - onLine, line); };
    const double denominator = Cross(line, b - a);
    const Sides endIsOnLine{denominator, denominator, 0};
    const Sides startIsOnLine{denominator, 0, -denominator};
    if (b == c || b == d)
        return endIsOnLine;
    if (a == c || a == d)
        return startIsOnLine;

    const double ac = getSide(a, c);
    const double ad = getSide(a, d);
    const double bc = getSide(b, c);
    const double bd = getSide(b, d);
    // The products round by a fraction of their size, so far from the origin more must pass as zero.
    const double tolerance = RelativeRounding * std::max(1.0, GetSquaredLength(line) + GetSquaredLength(b - a));
    const auto isAnyZero = [tolerance](double left, double right)
    { return std::abs(left) <= tolerance || std::abs(right) <= tolerance; };
    if (ac == 0 && ad == 0 && isAnyZero(bc + denominator, bd + denominator))
        return startIsOnLine;
    if (bc == 0 && bd == 0 && isAnyZero(ac - denominator, ad - denominator))
        return endIsOnLine;
    return {denominator, (ad + ac) * 0.5, (bd + bc) * 0.5};
}

/// Whether the ends of the segment lie on different sides of the line, or on it.
bool IsAcross(const Sides& sides) noexcept
{
    const auto& [denominator, startSide, endSide] = sides;
    const auto [low, high] = std::minmax({denominator, 0.0});
    return low <= startSide && startSide <= high && low <= -endSide && -endSide <= high;
}

/// A segment without length is a point, for which sides say nothing.
bool IsPointOnSegment(const Point& point, const Point& start, const Point& end)
{
    if (vxMinSquaredDistance::Calculate(point, start, end).squaredDistance >= Rounding * Rounding)
        return false;
    const double parameter = vxGeometryEvaluator::GetProjectionPointParameter(start, end, point);
    return parameter >= 0 && parameter <= 1;
}

bool IsTouchingWithoutLength(const Point& a, const Point& b, const Point& c, const Point& d)
{
    const bool isFirstPoint = GetSquaredLength(b - a) <= Rounding * Rounding;
    const bool isSecondPoint = GetSquaredLength(d - c) <= Rounding * Rounding;
    if (isFirstPoint && isSecondPoint)
        return GetSquaredLength(c - a) <= Rounding * Rounding;
    if (isFirstPoint)
        return IsPointOnSegment(a, c, d);
    return isSecondPoint && IsPointOnSegment(c, a, b);
}

} // namespace

bool IsIntersect(const Point& a, const Point& b, const Point& c, const Point& d)
{
    if (!vx2dLine<double>(a, b).GetBoundingBox().Intersects(vx2dLine<double>(c, d).GetBoundingBox()))
        return false;
    return IsTouchingWithoutLength(a, b, c, d) || (IsAcross(GetSides(c, d, a, b)) && IsAcross(GetSides(a, b, c, d)));
}

double GetSegmentIntersectionParameter(const Point& a, const Point& b, const Point& c, const Point& d)
{
    const auto [denominator, startSide, endSide] = GetSides(a, b, c, d);
    const auto [near, far] = std::minmax({vxGeometryEvaluator::GetProjectionPointParameter(a, b, c),
                                          vxGeometryEvaluator::GetProjectionPointParameter(a, b, d)});
    const double low = std::clamp(near, 0.0, 1.0);
    const double high = std::clamp(far, 0.0, 1.0);
    if (denominator == 0)
        return (high + low) * 0.5;
    const double parameter = (endSide + denominator + startSide) / (denominator * 2);
    if (!(parameter >= low)) // nor is it a number when the coordinates are huge
        return low;
    return std::min(parameter, high);
}

bool AreCrossing(const Point& a, const Point& b, const Point& c, const Point& d)
{
    const auto isBetween = [](double parameter) { return parameter > Rounding && parameter < 1 - Rounding; };
    return std::abs(Cross(b - a, d - c)) > Rounding && isBetween(GetSegmentIntersectionParameter(a, b, c, d)) &&
           isBetween(GetSegmentIntersectionParameter(c, d, a, b));
}

std::optional<Point> GetCrossing(const Point& a, const Point& b, const Point& c, const Point& d) noexcept
{
    const Point way = b - a;
    const Point otherWay = d - c;
    const double turn = Cross(way, otherWay);
    const double parameter = Cross(c - a, otherWay) / turn;
    const double otherParameter = Cross(c - a, way) / turn;
    // Not a number for parallel segments.
    if (parameter > 0 && parameter < 1 && otherParameter > 0 && otherParameter < 1)
        return a + parameter * way;
    return std::nullopt;
}

bool AreMeetingUnlessParallel(const Point& a, const Point& b, const Point& c, const Point& d)
{
    const Point first = b - a;
    const Point second = d - c;
    const double determinant = Cross(first, second);
    if (std::abs(determinant) <= Rounding)
        return false;
    const Point meeting = a + (Cross(c - a, second) / determinant) * first;
    const auto isWithin = [&](const Point& start, const Point& end)
    {
        vx2dBoundingBox<double> box = GetSegmentBoundingBox(start, end);
        box.Inflate({Rounding, Rounding});
        return box.Intersects({meeting, meeting});
    };
    return isWithin(a, b) && isWithin(c, d);
}

} // namespace cadcam::vxIsIntersect
