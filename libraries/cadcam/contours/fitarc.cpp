#include <cadcam/contours/fitarc.h>

#include <cadcam/contours/inequalities.h>
#include <cadcam/values/tolerances.h>
#include <cadcam/values/vectors.h>

#include <algorithm>
#include <bit>
#include <cmath>

namespace cadcam
{
namespace
{

using Point = vxTPoint2d<double>;
using PointSpan = std::span<const Point>;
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
    return SolveSquareInequality(
        GetSquaredLength(direction) - q * q, 2 * (Dot(direction, middle - end) - q * h), squaredRadius - h * h);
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
    if (std::abs(along) <= Rounding)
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

/// Whether the arc turns past all points, and they lie no further than the tolerance from its circle.
bool ArcCoversPoints(const Arc& arc, PointSpan points, double tolerance)
{
    constexpr double AngleNoise = 1e-8;

    double low = arc.GetStartAngle() + std::min(0.0, arc.GetSweepAngle());
    if (low < 0)
        low += 360;
    const double high = low + std::abs(arc.GetSweepAngle()) + AngleNoise;
    low -= AngleNoise;

    const auto isOnCircle = [&](const Point& point)
    { return std::abs(GetLength(point - arc.GetCenter()) - arc.GetRadius()) <= tolerance + Rounding; };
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
        return from + turns >= low - Rounding && to + turns <= high + Rounding;
    };
    for (std::size_t i = 1; i < points.size(); ++i)
        if (!isCovered(points[i - 1], points[i]))
            return false;
    return std::ranges::all_of(points, isOnCircle);
}

double GetLengthOfLines(PointSpan points)
{
    double length = 0;
    for (std::size_t i = 1; i < points.size(); ++i)
        length += GetLength(points[i] - points[i - 1]);
    return length;
}

} // namespace

/// Narrows down the circles through the ends of one piece.
class ArcThroughEndsFinder::Search
{
public:
    Search(PointSpan piece, double tolerance, double maxRadius)
        : m_piece(piece),
          m_chord(piece.back() - piece.front()),
          m_centres{piece.front(), 0.5 * (piece.front() + piece.back()), {-m_chord.y, m_chord.x}},
          m_tolerance(tolerance),
          m_reach((tolerance + 1e-9 * maxRadius + Rounding) * GetLength(m_chord)),
          m_fitting(RadiusLimitParameters(m_centres.end, m_centres.middle, m_centres.direction, maxRadius))
    {
    }

    [[nodiscard]] const Centres& GetCentres() const noexcept { return m_centres; }
    [[nodiscard]] const IntervalSet& GetFitting() const noexcept { return m_fitting; }

    /// False once no arc is left. An arc lies on one side of its chord, so that points on both sides refuse it, too.
    bool PassPoint(std::size_t index)
    {
        const Point& point = m_piece[index];
        const double side = Cross(m_chord, point - m_centres.end);
        m_isLeft |= side > m_reach;
        m_isRight |= side < -m_reach;
        if (m_isLeft && m_isRight)
            return false;
        m_fitting.Intersect(GetCirclesNearPoint(m_centres, point, m_tolerance));
        return !m_fitting.IsEmpty();
    }

    /// The same for the line that ends at the point.
    bool PassLineTo(std::size_t index)
    {
        if (m_piece[index - 1] != m_piece[index])
            m_fitting.Intersect(GetCirclesNearSegment(m_centres, m_piece[index - 1], m_piece[index], m_tolerance));
        return !m_fitting.IsEmpty();
    }

private:
    PointSpan m_piece;
    Point m_chord;
    Centres m_centres;
    double m_tolerance;
    double m_reach; ///< of an arc's points beyond its chord, times the length of the chord
    IntervalSet m_fitting;
    bool m_isLeft = false;
    bool m_isRight = false;
};

/// The order of the points doesn't change the answer, but how soon a piece is refused. What refused the piece before
/// will mostly refuse this one, too; and few points all over the piece tell more than many neighbours.
bool ArcThroughEndsFinder::Admits(Search& search, std::size_t last)
{
    static constexpr std::size_t MaxObstacles = 8;

    const auto refuse = [this](std::size_t index)
    {
        std::erase(m_obstacles, index);
        m_obstacles.insert(m_obstacles.begin(), index);
        m_obstacles.resize(std::min(m_obstacles.size(), MaxObstacles));
        return false;
    };
    for (const std::size_t index : m_obstacles)
        if (index <= last && !(search.PassPoint(index) && search.PassLineTo(index)))
            return refuse(index);
    // All circles pass the first point as they pass the last.
    for (const auto pass : {&Search::PassPoint, &Search::PassLineTo})
        for (std::size_t step = std::bit_floor(last); step > 0; step /= 2)
            for (std::size_t index = step; index <= last; index += 2 * step)
                if (!(search.*pass)(index))
                    return refuse(index);
    return true;
}

std::optional<Arc> ArcThroughEndsFinder::Find(std::size_t count)
{
    const PointSpan points = m_run.first(count);
    const Point start = points.front();
    const Point end = points.back();
    if (GetSquaredLength(end - start) > 4 * m_maxRadius * m_maxRadius)
        return std::nullopt;

    Search search(points, m_tolerance, m_maxRadius);
    if (!Admits(search, count - 1))
        return std::nullopt;

    const Interval& first = search.GetFitting().GetIntervals().front();
    const Point centre = search.GetCentres().GetCentre((first.lower + first.upper) / 2);
    const double startAngle = GetAngleDeg(start - centre);
    double sweep = GetAngleDeg(end - centre) - startAngle;
    if (sweep <= 0)
        sweep += 360;

    const double longest = 2 * GetLengthOfLines(points) + Rounding;
    for (const double turned : {sweep, sweep - 360})
    {
        const Arc arc(centre, GetLength(centre - start), startAngle, turned, start, end);
        if (arc.GetLength() <= longest && ArcCoversPoints(arc, points, m_tolerance))
            return arc;
    }
    return std::nullopt;
}

} // namespace cadcam
