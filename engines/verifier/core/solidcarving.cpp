/*
 * Compares a solid with the vertices of a block, whose depths are above 0 in material. CutBlock
 * lowers each depth to the solid's distance where that is less and notes the cause, while
 * TouchesBlock only asks whether the solid gets too deep. MeasurePlaces does the measuring for a
 * row of free places.
 */
#include <engines/verifier/core/solidcarving.h>

#include <algorithm>
#include <numbers>

namespace verifier
{
namespace
{

Vector GetVertex(const Vector& centre, const BlockPlace& place, std::size_t vertex) noexcept
{
    // The x axis runs fastest. With a Size of 4, on which the 16 relies, vertex 27 lies 3, 2 and 1
    // steps from the corner.
    const auto get = [&](std::size_t axis, std::size_t step)
    { return double{place.corner[axis]} + static_cast<double>(step) * double{place.cell}; };
    return centre +
           Vector{get(0, vertex % Block::Size), get(1, vertex / Block::Size % Block::Size), get(2, vertex / 16)};
}

/// Triangles of the stock come before all moves.
bool IsBefore(std::uint32_t cause, std::uint32_t other) noexcept
{
    // As signed numbers, causes with the highest bit set are negative: 0x80000005 comes before 0.
    return static_cast<std::int32_t>(cause) < static_cast<std::int32_t>(other);
}

/// Whether the solid lies so far from all vertices that it can't be nearer to any than this.
bool IsFar(const SolidView& solid, const Vector& centre, const BlockPlace& place, double distance)
{
    // Half the way from the first vertex to the last. Times the root of 3, it is the radius of a
    // ball around all vertices.
    const double half = (Block::Size - 1) / 2.0 * place.cell;
    const Vector middle = centre + Vector{place.corner[0] + half, place.corner[1] + half, place.corner[2] + half};
    return !solid.IsWithin(middle, std::numbers::sqrt3 * half + distance);
}

} // namespace

void MeasurePlaces(const SolidView& solid, const Vector& centre, const Places& places, const MeasuringNeeds& needs,
                   Bounds& bounds)
{
    bounds.gradient = {};
    for (std::size_t i = 0; i < RowLength; ++i)
    {
        const Vector place = centre + Vector{places.x[i], places.y[i], places.z[i]};
        double value = needs.limit;
        if ((needs.ignored >> i & 1) == 0)
            value = std::min(solid.GetLeastDistance(place), value);
        // A bound of minus infinity tells nothing, so even then the solid is measured.
        if (value < needs.limit && (!needs.isLeastDistance || !std::isfinite(value)))
            value = solid.Measure(place, needs.limit).value;
        if (needs.isLeastDistance && value <= 0) // where the solid passes, it may have been deeper
            value = std::min(value, -double{needs.limit});
        bounds.value[i] = static_cast<float>(value);
        bounds.low[i] = bounds.value[i];
    }
}

bool CutBlock(const SolidView& solid, const Vector& centre, const BlockPlace& place, std::uint32_t cause, Block& block)
{
    bool hasChanged = false;
    for (std::size_t i = 0; i < Block::VertexCount; ++i)
    {
        float& depth = block.depths[i];
        if (depth <= -place.band)
            continue;
        const auto value = static_cast<float>(solid.Measure(GetVertex(centre, place, i), place.band).value);
        const std::uint32_t valueCause = value > -place.band ? cause : NoCause;
        // The lesser value wins, and of equal ones the earlier cause, whichever is cut first: at
        // the same depth move 4 replaces move 7, but move 9 doesn't. A new cause alone counts as a
        // change too.
        if (value >= place.band || value > depth || (value == depth && !IsBefore(valueCause, block.causes[i])))
            continue;
        depth = value;
        block.causes[i] = valueCause;
        hasChanged = true;
    }
    return hasChanged;
}

bool TouchesBlock(const SolidView& solid, const Vector& centre, const BlockPlace& place, float depth,
                  const Block& block)
{
    const float greatest = *std::ranges::max_element(block.depths);
    if (greatest <= 0 || IsFar(solid, centre, place, std::max(greatest - depth, 0.0F)))
        return false;
    // A vertex 5 deep with the solid 3 away means that the solid is at least 2 deep, which is too
    // much for a depth of 1.
    for (std::size_t i = 0; i < Block::VertexCount; ++i)
        if (block.depths[i] > 0 && solid.IsWithin(GetVertex(centre, place, i), block.depths[i] - depth))
            return true;
    return false;
}

}
