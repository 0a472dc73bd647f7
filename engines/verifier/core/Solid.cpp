/*
 * Tells how far places are from a body of triangles, below 0 inside, with the help of a grid of
 * distances around its box that fills up on demand. The two bounds first compare the place with
 * the box, then take the nearest grid point from FindKnown, which calls Measure if nothing is
 * stored there yet. The constructor fixes the grid; afterwards the stored distances change, as
 * atomics that threads share.
 */
#include <engines/verifier/core/Solid.h>

#include <engines/verifier/core/solidsearch.h>

#include <algorithm>
#include <cmath>
#include <limits>

namespace verifier
{
namespace
{

constexpr double StepsAlongSolid = 128;
constexpr double Margin = 4; ///< in steps: so far the grid reaches beyond the solid

double GetDistance(const cadcam::BoundingBox<Vector>& box, const Vector& place) noexcept
{
    const auto getGap = [&](double Vector::* axis)
    { return std::max({box.min.*axis - place.*axis, place.*axis - box.max.*axis, 0.0}); };
    return std::hypot(getGap(&Vector::x), getGap(&Vector::y), getGap(&Vector::z));
}

} // namespace

Solid::Solid(const cadcam::vxTMesh<float>& mesh) : m_body(mesh)
{
    for (const collision::Triangle& triangle : GetTree().GetTriangles())
        for (const auto& corner : triangle)
            m_box.Extend(Vector(corner));
    if (!m_box.IsInitialized())
        return;
    m_step = std::max({m_box.GetSizeX(), m_box.GetSizeY(), m_box.GetSizeZ(), 1e-3}) / StepsAlongSolid;
    m_first = m_box.min - Margin * m_step * Vector{1, 1, 1};
    std::size_t count = 1;
    for (std::size_t i = 0; i < 3; ++i)
    {
        const auto axis = cadcam::Axes<Vector>[i];
        // A box of 256 x 64 x 10 has steps of 2 and 138 x 42 x 15 points. One of the 2 extra
        // points makes up for the fraction that the cast drops, the other ends the last step.
        m_counts[i] = static_cast<std::size_t>((m_box.max.*axis - m_box.min.*axis) / m_step + 2 * Margin) + 2;
        count *= m_counts[i];
    }
    m_distances = std::make_unique<std::atomic<float>[]>(count);
}

double Solid::GetLeastDistance(const Vector& place) const
{
    if (m_distances == nullptr)
        return std::numeric_limits<double>::infinity();
    const double toBox = GetDistance(m_box, place);
    // Places further out get the distance to the box, so that the rounded index in FindKnown stays
    // within the grid.
    if (toBox > (Margin - 1) * m_step)
        return toBox;
    const Known known = FindKnown(place);
    const double least = known.distance - known.away;
    return toBox > 0 ? std::max(toBox, least) : least;
}

double Solid::GetGreatestDistance(const Vector& place) const
{
    if (m_distances == nullptr || GetDistance(m_box, place) > 0)
        return std::numeric_limits<double>::infinity();
    const Known known = FindKnown(place);
    return known.distance + known.away;
}

Solid::Known Solid::FindKnown(const Vector& place) const
{
    std::size_t number = 0;
    Vector point;
    for (std::size_t i = 3; i-- > 0;)
    {
        const auto axis = cadcam::Axes<Vector>[i];
        const double index = std::round((place.*axis - m_first.*axis) / m_step);
        point.*axis = m_first.*axis + index * m_step;
        // x runs fastest: in a grid of 138 x 42 x 15 points, (1, 2, 3) has the number (3 * 42 + 2)
        // * 138 + 1 = 17665.
        number = number * m_counts[i] + static_cast<std::size_t>(index);
    }
    // Whoever works it out finds the same.
    std::atomic<float>& known = m_distances[number];
    float distance = known.load(std::memory_order_relaxed);
    if (distance == 0)
    {
        distance = static_cast<float>(Measure(point));
        if (distance == 0) // as on the sides of the box; that is known now, too
            distance = std::numeric_limits<float>::min();
        known.store(distance, std::memory_order_relaxed);
    }
    constexpr double rounding = 1e-6;
    // A distance changes by no more than the way between two places, so away bounds the error on
    // both sides: 5 at a point 0.4 away means 4.6 to 5.4.
    return {distance, std::abs(distance) * rounding + GetLength(place - point)};
}

double Solid::Measure(const Vector& place) const
{
    NearestTriangle nearest = {2 * GetTree().GetRadius() + 2 * Margin * m_step, {}};
    SearchNearest(GetTree(), {place, place}, nearest);
    return IsInside(place) ? -nearest.distance : nearest.distance;
}

}
