/*
 * Finds the places of a surface that lie furthest outside and inside a target, with as few costly
 * queries as possible. A place or flat piece is first bounded by the last measured place and its
 * nearest facet, and measured only if that leaves room for something worse than the harmless range
 * and the known extremes. Each measurement becomes the reference for the next bound, so
 * neighbouring places are best looked at one after the other. Which side a place is on is found
 * out only when the answer depends on it.
 */
#include <engines/verifier/DeviationSearch.h>

#include <algorithm>
#include <cmath>
#include <limits>

namespace verifier
{
namespace
{

/// In cells: what lies no further off than this beyond the worst place doesn't replace it.
constexpr double Margin = 0.02;

/// Of distances to the target.
constexpr double Rounding = 1e-5;

} // namespace

DeviationSearch::DeviationSearch(const Target& target, const HarmlessDistances& harmless, double cell)
    : m_target(target), m_harmless(harmless), m_cell(cell)
{
}

void DeviationSearch::Look(const Vector& place, Deviation& deviation)
{
    if (MayCount({&place, 1}, deviation))
        Measure(place, deviation);
}

void DeviationSearch::LookAtPiece(const std::vector<Vector>& corners, Deviation& deviation)
{
    if (corners.size() < 3 || !MayCount(corners, deviation))
        return;
    cadcam::BoundingBox<Vector> box;
    Vector middle;
    for (const Vector& corner : corners)
    {
        Look(corner, deviation); // mostly the worst one is a corner
        box.Extend(corner);
        middle = middle + 1.0 / static_cast<double>(corners.size()) * corner;
    }
    // The middle comes last so that it is the reference for the next check, as the corners are
    // nearer to it than to each other.
    Measure(middle, deviation);
    const Vector size = box.max - box.min;
    const auto longest = std::ranges::max(cadcam::Axes<Vector>, {}, [&](auto axis) { return size.*axis; });
    // Pieces shorter than a cell aren't divided further, which ends the recursion; others are
    // halved across their longest extent until they are ruled out.
    if (size.*longest < m_cell || !MayCount(corners, deviation))
        return;
    const double half = (box.min.*longest + box.max.*longest) / 2;
    for (const bool isAbove : {false, true})
        LookAtPiece(Clip(corners, longest, half, isAbove), deviation);
}

bool DeviationSearch::MayCount(std::span<const Vector> corners, const Deviation& deviation)
{
    if (!m_facet)
        return true;
    double squaredStep = 0;
    // In a convex piece, no point is further from the last place than the furthest corner is.
    for (const Vector& corner : corners)
        squaredStep = std::max(squaredStep, GetSquaredLength(corner - m_place));
    const double step = std::sqrt(squaredStep) + Rounding;
    std::optional<double> toFacet;
    const auto mayCount = [&](double distance)
    {
        // With a last distance of 0.5 and a step of 0.3, the piece lies between 0.2 and 0.8 from
        // the target.
        const double lowest = distance - step;
        const double highest = distance + step;
        if (IsHarmless(lowest, highest, deviation))
            return false;
        if (!toFacet)
        {
            // Distance to a triangle is greatest at a corner of the piece, so this caps the
            // distance on both sides. It is worked out once, and only if the step alone doesn't
            // settle the matter.
            toFacet = 0;
            for (const Vector& corner : corners)
                toFacet = std::max(*toFacet, m_facet->GetDistance(corner) + Rounding);
        }
        return !IsHarmless(std::max(lowest, -*toFacet), std::min(highest, *toFacet), deviation);
    };
    return Ask(mayCount);
}

bool DeviationSearch::IsHarmless(double lowest, double highest, const Deviation& deviation) const noexcept
{
    const double margin = Margin * m_cell;
    return highest <= std::max(m_harmless.to + 2 * Rounding, deviation.highest.distance + margin) &&
           lowest >= std::min(m_harmless.from - 2 * Rounding, deviation.lowest.distance - margin);
}

void DeviationSearch::Measure(const Vector& place, Deviation& deviation)
{
    const double step = m_facet ? GetLength(place - m_place) : std::numeric_limits<double>::infinity();
    // The nearest facet can't be further off than the last distance plus the step, which limits
    // the search; the first one has no limit.
    const Target::Nearest nearest = m_target.FindNearest(place, m_distance + step);
    // Must be compared before the last distance is replaced. A step of 0.2 from a place 0.5 off
    // the target can't cross its surface, so the known side still holds.
    if (step >= m_distance) // else it lies on the same side as the last one
    {
        m_isInside.reset();
        m_sidePlace = place;
    }
    m_place = place;
    m_distance = nearest.distance;
    m_facet = nearest.facet;
    const auto isWorse = [&](double distance)
    {
        return distance > std::max(m_harmless.to, deviation.highest.distance) ||
               distance < std::min(m_harmless.from, deviation.lowest.distance);
    };
    if (!Ask(isWorse))
        return;
    const double distance = IsInside() ? -m_distance : m_distance;
    if (distance > std::max(m_harmless.to, deviation.highest.distance))
        deviation.highest = {distance, place};
    if (distance < std::min(m_harmless.from, deviation.lowest.distance))
        deviation.lowest = {distance, place};
}

bool DeviationSearch::Ask(const auto& question)
{
    // If both signs give the same answer, the side needn't be known: 0.05 is harmless either way
    // when 0.1 is allowed on both sides.
    if (!m_isInside)
        if (const bool answer = question(m_distance); answer == question(-m_distance))
            return answer;
    return question(IsInside() ? -m_distance : m_distance);
}

bool DeviationSearch::IsInside()
{
    if (!m_isInside)
        m_isInside = m_target.IsInside(m_sidePlace);
    return *m_isInside;
}

std::vector<Vector> Clip(const std::vector<Vector>& corners, double Vector::* axis, double limit, bool isAbove)
{
    std::vector<Vector> clipped;
    clipped.reserve(corners.size() + 1);
    const auto getHeight = [&](const Vector& corner) { return isAbove ? corner.*axis - limit : limit - corner.*axis; };
    for (std::size_t i = 0; i < corners.size(); ++i)
    {
        const Vector& corner = corners[i];
        const Vector& next = corners[(i + 1) % corners.size()];
        const double height = getHeight(corner);
        const double nextHeight = getHeight(next);
        if (height >= 0)
            clipped.push_back(corner);
        // Heights of 3 and -1 put the new corner three quarters of the way along. A corner on the
        // plane has height 0 and is kept above, so it isn't added twice.
        if ((height > 0 && nextHeight < 0) || (height < 0 && nextHeight > 0))
            clipped.push_back(corner + height / (height - nextHeight) * (next - corner));
    }
    return clipped;
}

}
