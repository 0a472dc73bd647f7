#include <cadcam/contours/fitarc.h>

#include <cadcam/contours/inequalities.h>
#include <cadcam/values/vectors.h>

#include <algorithm>
#include <cmath>

namespace cadcam
{
namespace
{

using Point = vxTPoint2d<double>;
using Points = std::span<const Point>;
using Arc = vx2dArc<double>;

/// The centres of the circles through a point: middle + t * direction. Their radius is the distance to that point.
struct Centres
{
    Point end;
    Point middle;
    Point direction;

    [[nodiscard]] Point GetCentre(double t) const noexcept { return middle + t * direction; }
};

/// Where the point lies no further than the tolerance from the circle.
///
/// With h + q t = (distance^2 - radius^2 - tolerance^2) / (2 tolerance) that is radius^2 >= (h + q t)^2.
IntervalSet GetCirclesNearPoint(const Centres& centres, const Point& point, double tolerance)
{
    const auto& [end, middle, direction] = centres;
    const double squaredRadius = GetSquaredLength(middle - end);
    const double h = (GetSquaredLength(point - middle) - squaredRadius - tolerance * tolerance) / (2 * tolerance);
    const double q = Dot(end - point, direction) / tolerance;
    return SolveSquareInequality(GetSquaredLength(direction) - q * q, 2 * (Dot(direction, middle - end) - q * h),
                                 squaredRadius - h * h);
}

/// Where distance + slope * t is at least the radius.
IntervalSet GetCirclesWithin(const Centres& centres, double distance, double slope)
{
    const auto& [end, middle, direction] = centres;
    IntervalSet within = SolveSquareInequality(slope * slope - GetSquaredLength(direction),
                                               2 * (Dot(direction, end - middle) + distance * slope),
                                               distance * distance - GetSquaredLength(end - middle));
    within.Intersect(SolveLinearInequality(slope, distance)); // the squares hide its sign
    return within;
}

/// Where the perpendicular from the centre misses the segment, so that one of its ends is the nearest point.
IntervalSet GetCentresBeyondEnds(const Centres& centres, const Point& a, const Point& b)
{
    const auto& [end, middle, direction] = centres;
    const Point segment = b - a;
    const double along = Dot(direction, segment);
    if (std::abs(along) <= 1e-12)
    {
        const bool isBeyond = Cross(a - middle, direction) * Cross(b - middle, direction) > 0;
        return isBeyond ? IntervalSet(WholeLine) : IntervalSet();
    }
    const auto [low, high] = std::minmax({Dot(segment, a - middle) / along, Dot(segment, b - middle) / along});
    IntervalSet beyond = Interval{WholeLine.lower, low};
    beyond.Add({high, WholeLine.upper});
    return beyond;
}

/// Where the segment comes no further into the circle than the tolerance.
IntervalSet GetCirclesNearSegment(const Centres& centres, const Point& a, const Point& b, double tolerance)
{
    const double length = GetLength(a - b);
    const double distance = (Cross(a, b) + Cross(centres.middle, a - b)) / length; // positive on the left
    const double slope = Cross(centres.direction, a - b) / length;
    IntervalSet near = GetCirclesWithin(centres, distance + tolerance, slope);
    near.Unite(GetCirclesWithin(centres, tolerance - distance, -slope));
    near.Unite(GetCentresBeyondEnds(centres, a, b));
    return near;
}

IntervalSet GetFittingCircles(const Centres& centres, Points points, double tolerance, double maxRadius)
{
    IntervalSet fitting = RadiusLimitParameters(centres.end, centres.middle, centres.direction, maxRadius);
    for (std::size_t i = 0; i < points.size() && !fitting.IsEmpty(); ++i)
        fitting.Intersect(GetCirclesNearPoint(centres, points[i], tolerance));
    for (std::size_t i = 1; i < points.size() && !fitting.IsEmpty(); ++i)
        if (points[i - 1] != points[i])
            fitting.Intersect(GetCirclesNearSegment(centres, points[i - 1], points[i], tolerance));
    return fitting;
}

/// Whether the arc turns past all points, and they lie no further than the tolerance from its circle.
bool ArcCoversPoints(const Arc& arc, Points points, double tolerance)
{
    constexpr double AngleNoise = 1e-8;
    constexpr double Noise = 1e-12;

    double low = arc.GetStartAngle() + std::min(0.0, arc.GetSweepAngle());
    if (low < 0)
        low += 360;
    const double high = low + std::abs(arc.GetSweepAngle()) + AngleNoise;
    low -= AngleNoise;

    const auto isOnCircle = [&](const Point& point)
    { return std::abs(GetLength(point - arc.GetCenter()) - arc.GetRadius()) <= tolerance + Noise; };
    const auto isCovered = [&](const Point& a, const Point& b)
    {
        double from = GetAngleDeg(a - arc.GetCenter());
        double to = GetAngleDeg(b - arc.GetCenter());
        if (from > to)
            std::swap(from, to);
        if (to - from >= 180) // the shorter way round
        {
            std::swap(from, to);
            to += 360;
        }
        const double turns = from > high ? -360 : from < low ? 360 : 0;
        return from + turns >= low - Noise && to + turns <= high + Noise;
    };
    for (std::size_t i = 1; i < points.size(); ++i)
        if (!isCovered(points[i - 1], points[i]))
            return false;
    return std::ranges::all_of(points, isOnCircle);
}

double GetLengthOfLines(Points points)
{
    double length = 0;
    for (std::size_t i = 1; i < points.size(); ++i)
        length += GetLength(points[i] - points[i - 1]);
    return length;
}

} // namespace

std::optional<Arc> FitArcThroughEnds(Points points, double tolerance, double maxRadius)
{
    const Point start = points.front();
    const Point end = points.back();
    const Point chord = end - start;
    if (GetSquaredLength(chord) > 4 * maxRadius * maxRadius)
        return std::nullopt;

    const Centres centres{start, 0.5 * (start + end), {-chord.y, chord.x}};
    const IntervalSet fitting = GetFittingCircles(centres, points, tolerance, maxRadius);
    if (fitting.IsEmpty())
        return std::nullopt;

    const Interval& first = fitting.GetIntervals().front();
    const Point centre = centres.GetCentre((first.lower + first.upper) / 2);
    const double startAngle = GetAngleDeg(start - centre);
    double sweep = GetAngleDeg(end - centre) - startAngle;
    if (sweep <= 0)
        sweep += 360;

    const double longest = 2 * GetLengthOfLines(points) + 1e-12;
    for (const double turned : {sweep, sweep - 360})
    {
        const Arc arc(centre, GetLength(centre - start), startAngle, turned, start, end);
        if (arc.GetLength() <= longest && ArcCoversPoints(arc, points, tolerance))
            return arc;
    }
    return std::nullopt;
}

} // namespace cadcam
