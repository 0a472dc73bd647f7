/*
 * Measures how near a moving solid comes to a place, by letting the solid rest and the place move
 * past it. The constructor divides the sweep into moments, See gives the place at one of them in
 * the frame of the solid, and most queries follow the chords between neighbouring moments.
 * IsWithin asks the bounds from the grid of the solid first and searches triangles only when they
 * don't decide. The sweep and its tree are held by reference.
 */
#include <engines/verifier/core/SolidView.h>

#include <algorithm>
#include <cmath>
#include <limits>

namespace verifier
{
namespace
{

/// In steps of what the solid knows: a place that goes further is looked at exactly.
constexpr double LongWay = 4;

/// Surfaces that come this near pass the place.
constexpr double Touching = 1e-9;

} // namespace

SolidView::SolidView(const Sweep& sweep, const Vector& middle, double radius, double tolerance)
    : m_sweep(sweep), m_tree(sweep.solid->GetTree())
{
    AddMoments(GetLength(middle - sweep.start) + radius + GetLength(sweep.way), tolerance);
}

/// A place that turns by the angle a on a lever strays from the chord by lever * a² / 8.
void SolidView::AddMoments(double lever, double tolerance)
{
    const double angle = GetLength(m_sweep.turn);
    const double bulge = angle * (angle * lever + 2 * GetLength(m_sweep.way)) / 8;
    // The error of chords falls with the square of their count: an angle of 1, a lever of 78 and a
    // way of 1 give a bulge of 10, for which a tolerance of 0.1 needs 10 chords with 11 moments.
    // Without a turn the bulge is 0, and one chord remains.
    const auto count = static_cast<int>(std::ceil(std::max(1.0, std::sqrt(bulge / tolerance))));
    for (int i = 0; i <= count; ++i)
        m_moments.push_back(GetMoment(static_cast<double>(i) / count));
}

SolidView::Moment SolidView::GetMoment(double time) const
{
    Moment moment = {time, {Vector{1, 0, 0}, Vector{0, 1, 0}, Vector{0, 0, 1}}};
    const double angle = GetLength(m_sweep.turn);
    if (angle == 0 || time == 0)
        return moment;
    const Vector pivot = 1 / angle * m_sweep.turn;
    const double cosine = std::cos(time * angle);
    const double sine = std::sin(time * angle);
    // Turns each unit vector about the pivot. Standing as rows, the results form the transposed
    // matrix, which is the inverse turn: after a quarter turn about z, a place at y is seen at x.
    for (Vector& row : moment.rows) // a column of the turn itself
        row = cosine * row + sine * Cross(pivot, row) + (1 - cosine) * Dot(pivot, row) * pivot;
    return moment;
}

Vector SolidView::See(const Vector& place, const Moment& moment) const noexcept
{
    const Vector fromStart = place - m_sweep.start;
    const Vector seen = {
        Dot(m_sweep.axes[0], fromStart), Dot(m_sweep.axes[1], fromStart), Dot(m_sweep.axes[2], fromStart)};
    return moment.Turn(seen - moment.time * m_sweep.way);
}

std::size_t SolidView::SearchWay(const Vector& place, NearestTriangle& nearest) const
{
    std::size_t found = 0;
    Vector from = See(place, m_moments.front());
    for (std::size_t i = 1; i < m_moments.size(); ++i)
    {
        const Vector to = See(place, m_moments[i]);
        if (SearchNearest(m_tree, {from, to}, nearest))
            found = i - 1;
        from = to;
    }
    return found;
}

SolidView::Deepest SolidView::FindDeepest(const Vector& place) const
{
    const Vector seen = See(place, m_moments.front()) - m_tree.GetCentre();
    const double squaredWay = GetSquaredLength(m_sweep.way);
    // The time when the place passes the centre most closely, with the turn left out: for a way of
    // (10, 0, 0) and a place at (4, 3, 0) from the centre, it is 40 / 100 = 0.4.
    const double time = squaredWay > 0 ? std::clamp(Dot(seen, m_sweep.way) / squaredWay, 0.0, 1.0) : 0;
    const Moment moment = GetMoment(time);
    return {moment, See(place, moment)};
}

Vector SolidView::GetGradient(const Vector& direction, const Moment& moment) const noexcept
{
    const double length = GetLength(direction);
    if (length == 0)
        return {};
    const Vector inStart = moment.TurnBack(1 / length * direction);
    return inStart.x * m_sweep.axes[0] + inStart.y * m_sweep.axes[1] + inStart.z * m_sweep.axes[2];
}

double SolidView::GetLeastDistance(const Vector& place) const
{
    constexpr double unknown = -std::numeric_limits<double>::infinity();
    double least = std::numeric_limits<double>::infinity();
    Vector from = See(place, m_moments.front());
    for (std::size_t i = 1; i < m_moments.size(); ++i)
    {
        const Vector to = See(place, m_moments[i]);
        const double half = GetLength(to - from) / 2;
        if (half > LongWay * m_sweep.solid->GetStep())
            return unknown;
        // No point of the chord is further than half from its middle: with 10 at the middle of a
        // chord 6 long, 7 is left.
        least = std::min(least, m_sweep.solid->GetLeastDistance(0.5 * (from + to)) - half);
        from = to;
    }
    return least;
}

SolidView::Distance SolidView::Measure(const Vector& place, double limit) const
{
    const Deepest deepest = FindDeepest(place);
    NearestTriangle nearest = {limit, {}};
    if (m_sweep.solid->IsInside(deepest.place))
    {
        const Vector& at = deepest.place;
        SearchNearest(m_tree, {at, at}, nearest);
        // Inside, going towards the nearest surface raises the negative distance; outside, going
        // away from it does, hence the other sign below.
        return {-nearest.distance, GetGradient(nearest.direction, deepest.moment)};
    }
    const std::size_t moment = SearchWay(place, nearest);
    const Vector gradient = GetGradient(-1.0 * nearest.direction, m_moments[moment]);
    return {nearest.distance <= Touching ? 0 : nearest.distance, gradient};
}

bool SolidView::Covers(const Vector& place, double radius) const
{
    constexpr std::size_t mostMoments = 8;
    const std::size_t momentStep = std::max<std::size_t>(1, m_moments.size() / mostMoments);
    // A greatest distance of -0.5 means that a ball of radius 0.3 is wholly inside. Only some
    // moments are looked at, so false may also be a miss.
    const auto isInside = [&](const Vector& seen) { return m_sweep.solid->GetGreatestDistance(seen) <= -radius; };
    if (m_moments.size() == 2) // a straight way
    {
        const Vector first = See(place, m_moments.front());
        const Vector way = See(place, m_moments.back()) - first;
        for (std::size_t i = 0; i <= mostMoments; ++i)
            if (isInside(first + static_cast<double>(i) / mostMoments * way))
                return true;
        return false;
    }
    for (std::size_t moment = 0; moment < m_moments.size(); moment += momentStep)
        if (isInside(See(place, m_moments[moment])))
            return true;
    return false;
}

/// Leaves out those parts of the way on which it can't come so deep: with each step, the depth changes by no more than
/// the step is long.
bool SolidView::ComesDeeper(const Vector& place, double depth) const
{
    const double shortest = WayTolerance * m_sweep.solid->GetStep();
    Vector from = See(place, m_moments.front());
    for (std::size_t i = 1; i < m_moments.size(); ++i)
    {
        const Vector to = See(place, m_moments[i]);
        const double length = GetLength(to - from);
        for (double gone = 0; gone <= length;)
        {
            const Vector at = length > 0 ? from + gone / length * (to - from) : from;
            // So far the place must go before it can be that deep: with a bound of 5 and a depth
            // of 2, the next 7 can be skipped.
            double missing = m_sweep.solid->GetLeastDistance(at) + depth;
            if (missing < shortest)
            {
                NearestTriangle nearest = {2 * depth + m_sweep.solid->GetStep(), {}};
                SearchNearest(m_tree, {at, at}, nearest);
                missing = depth + (m_sweep.solid->IsInside(at) ? -nearest.distance : nearest.distance);
                if (missing < 0)
                    return true;
            }
            if (gone == length)
                break;
            // The shortest step keeps the loop going when missing is near 0 or below, and the
            // minimum makes it end exactly at length, so that the end of the chord is looked at,
            // too.
            gone = std::min(length, gone + std::max(missing, shortest));
        }
        from = to;
    }
    return false;
}

bool SolidView::IsWithin(const Vector& place, double distance) const
{
    if (GetLeastDistance(place) >= distance)
        return false;
    if (distance <= 0)
        return ComesDeeper(place, -distance);
    NearestTriangle nearest = {distance, {}};
    static_cast<void>(SearchWay(place, nearest));
    // Deep inside, the surfaces may be further away than the distance, so being inside counts by
    // itself.
    return nearest.distance < distance || m_sweep.solid->IsInside(FindDeepest(place).place);
}

}
