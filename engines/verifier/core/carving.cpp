/*
 * Does the arithmetic of cutting: measures how far places are from a sweep, rules out cubes and
 * candidates that can't matter, and lowers the depths in a block of vertices together with their
 * causes. Each routine is a template over the number of lanes, wrapped once for four and once for
 * eight; GetCarving hands out the table that suits the processor. The bounds from MeasurePlaces
 * are of the kind that ReachCubes reads, and planes serve DropPlanesAbove, CutBlock and
 * TouchesBlock as cheap lower bounds. In blocks these are tried first, so that the costly search
 * for the nearest point is left for what they can't settle.
 */
#include <engines/verifier/core/carving.h>

#include <engines/verifier/core/nearest.h>

#include <bit>

namespace verifier
{
namespace
{

using collision::EightFloats;
using collision::FourFloats;
using collision::LaneCount;
using collision::Load;
using collision::Store;

// What comparing lanes yields: signed integers of the same width, all ones for true and 0 for
// false. So they serve as masks, and also hold causes.
template <class Lanes>
using Integers = decltype(Lanes() < Lanes());

template <class Lanes>
[[gnu::always_inline]] inline void MeasurePlaces(const LocalSweep& sweep, const Places& places, float tolerance,
                                                 Bounds& bounds) noexcept
{
    for (std::size_t i = 0; i < RowLength; i += LaneCount<Lanes>)
    {
        const Vectors<Lanes> place = {Load<Lanes>(&places.x[i]), Load<Lanes>(&places.y[i]), Load<Lanes>(&places.z[i])};
        const Nearest<Lanes> nearest = FindNearest(sweep, ToSweep(sweep, place), tolerance);
        const Vectors<Lanes> gradient = FromSweep(sweep, nearest.gradient, place);
        Store(nearest.value, &bounds.value[i]);
        Store(nearest.low, &bounds.low[i]);
        Store(gradient.x, &bounds.gradient[0][i]);
        Store(gradient.y, &bounds.gradient[1][i]);
        Store(gradient.z, &bounds.gradient[2][i]);
    }
}

template <class Lanes>
[[gnu::always_inline]] inline bool AreBelowEnd(const LocalSweep& sweep, const Places& places) noexcept
{
    for (std::size_t i = 0; i < RowLength; i += LaneCount<Lanes>)
    {
        const Vectors<Lanes> place = {Load<Lanes>(&places.x[i]), Load<Lanes>(&places.y[i]), Load<Lanes>(&places.z[i])};
        const Vectors<Lanes> seen = ToSweep(sweep, place);
        // How far x lies outside the stretch from 0 to the way's end: with a way of 10, 12 gives
        // 2, -3 gives -3, and 4 gives 0. So the outline is measured from the nearest stand on the
        // way.
        const Lanes x = seen.x - Min(Max(seen.x, Lanes{}), Lanes{} + sweep.way[0]);
        const OutlineDistance<Lanes> distance = verifier::Measure(sweep, Sqrt(x * x + seen.y * seen.y), seen.z);
        if (collision::GetBits((distance.outwards != 0.0F) | (distance.upwards >= 0.0F)) != 0)
            return false;
    }
    return true;
}

template <class Lanes>
[[gnu::always_inline]] inline Lanes GetHeight(const Plane& plane, const Vectors<Lanes>& offset) noexcept
{
    return plane.low + plane.gradient[0] * offset.x + plane.gradient[1] * offset.y + plane.gradient[2] * offset.z;
}

template <class Lanes>
[[gnu::always_inline]] inline Reached ReachCubes(const Bounds& bounds, const Cubes& cubes) noexcept
{
    Reached reached = {0, 0};
    for (std::size_t i = 0; i < RowLength; i += LaneCount<Lanes>)
    {
        const auto getSteepness = [&](std::size_t axis) [[gnu::always_inline]]
        { return collision::Abs(Load<Lanes>(&bounds.gradient[axis][i])); };
        // From the middle of a cube to a corner, a linear value falls by at most half the width
        // times this sum. A gradient of (0.6, 0, -0.8) and a half of 2 make 2.8.
        const Lanes slope = getSteepness(0) + getSteepness(1) + getSteepness(2);
        const Lanes least = Load<Lanes>(&bounds.low[i]) - cubes.slack - cubes.half * slope;
        // Bit i stands for place i; the second turn of four lanes fills bits 4 to 7.
        reached.near |= collision::GetBits(least < cubes.limit) << i;
        reached.covered |= collision::GetBits(Load<Lanes>(&bounds.value[i]) <= -cubes.covered) << i;
    }
    return reached;
}

template <class Lanes>
[[gnu::always_inline]] inline std::size_t DropPlanesAbove(std::span<Candidate> candidates, const Places& offsets,
                                                          const Row& heights, std::uint32_t kept) noexcept
{
    std::size_t count = 0;
    for (const Candidate& candidate : candidates)
    {
        unsigned below = candidate.sweep == kept ? 1 : 0;
        for (std::size_t i = 0; i < RowLength; i += LaneCount<Lanes>)
        {
            const Vectors<Lanes> offset = {
                Load<Lanes>(&offsets.x[i]), Load<Lanes>(&offsets.y[i]), Load<Lanes>(&offsets.z[i])};
            below |= collision::GetBits(GetHeight(candidate.plane, offset) < Load<Lanes>(&heights[i]));
        }
        // Copied without a branch; count only moves on for those that stay, and is never ahead of
        // what is read. Of three candidates whose second is dropped, the third goes to place 1,
        // and 2 is returned. The order stays the same.
        candidates[count] = candidate;
        count += below != 0 ? 1 : 0;
    }
    return count;
}

/// Whether the sweep can't change anything, since its flat end is no deeper than what is there. Level moves at one
/// height share that end, so this has to be exact: it repeats what Measure does.
template <class Lanes>
[[gnu::always_inline]] inline bool IsEndTooHigh(const LocalSweep& sweep, const Lanes& height, const Lanes& depths,
                                                const Integers<Lanes>& causes) noexcept
{
    for (const ConvexOutline::Line& line : sweep.lines)
    {
        if (line.normal.radius != 0)
            continue;
        const Lanes value = line.normal.height * height - line.offset;
        // The same rule for ties as in CutBlock: at equal depth the smaller cause stays. With
        // depth -2 from move 5, an end at -2 from move 9 changes nothing.
        const auto isKept = (depths < value) | ((depths == value) & (causes <= static_cast<int>(sweep.cause)));
        if (collision::GetBits(~isKept) == 0)
            return true;
    }
    return false;
}

/// The vertices of a block from the given one on, seen from its first one.
template <class Lanes>
[[gnu::always_inline]] inline Vectors<Lanes> GetOffsets(std::size_t first, float cell) noexcept
{
    constexpr Row columns = {0, 1, 2, 3, 0, 1, 2, 3};
    constexpr Row lines = {0, 0, 0, 0, 1, 1, 1, 1};
    const std::size_t inRow = first % RowLength;
    const float line = static_cast<float>(first / RowLength % 2 * 2);
    const float layer = static_cast<float>(first / (2 * RowLength));
    return {Load<Lanes>(&columns[inRow]) * cell, (Load<Lanes>(&lines[inRow]) + line) * cell, Lanes{} + layer * cell};
}

template <class Lanes>
[[gnu::always_inline]] inline Vectors<Lanes> See(const LocalSweep& sweep, const BlockPlace& place,
                                                 const Vectors<Lanes>& offset) noexcept
{
    const Vectors<Lanes> vertices = {
        offset.x + place.corner[0], offset.y + place.corner[1], offset.z + place.corner[2]};
    return ToSweep(sweep, vertices);
}

template <class Lanes>
[[gnu::always_inline]] inline bool CutBlock(const LocalSweep& sweep, const Plane& plane, const BlockPlace& place,
                                            float tolerance, Block& block) noexcept
{
    const auto findNear = [&](const Vectors<Lanes>& offset, const Lanes& depths) [[gnu::always_inline]]
    { return (depths > -place.band) & (GetHeight(plane, offset) < depths); }; // those at the limit can't get any deeper
    unsigned rows = 0; // all at once: mostly nothing is near, and nobody could guess where something is
    for (std::size_t first = 0; first < Block::VertexCount; first += LaneCount<Lanes>)
        rows |= unsigned{collision::GetBits(
                             findNear(GetOffsets<Lanes>(first, place.cell), Load<Lanes>(&block.depths[first]))) != 0}
                << first / LaneCount<Lanes>;

    bool hasChanged = false;
    // Each bit is a group of lanes; the lowest is taken and then cleared. With four lanes, bits 1
    // and 2 lead to the vertices from 4 and from 8 on.
    for (; rows != 0; rows &= rows - 1)
    {
        const std::size_t first = static_cast<std::size_t>(std::countr_zero(rows)) * LaneCount<Lanes>;
        const Vectors<Lanes> offset = GetOffsets<Lanes>(first, place.cell);
        const Lanes depths = Load<Lanes>(&block.depths[first]);
        Integers<Lanes> matters = findNear(offset, depths);
        const Vectors<Lanes> seen = See(sweep, place, offset);
        Integers<Lanes> causes; // signed, so that triangles of the stock come before all moves
        std::memcpy(&causes, &block.causes[first], sizeof causes);
        Lanes value;
        if (sweep.isCylinder)
        {
            CylinderWay<Lanes> way(sweep, seen);
            // A cheap bound first, lowered by the margin so as to err towards measuring. Lanes
            // that drop out of matters may get any value below, since isNearer leaves them as they
            // are.
            matters &= way.GetLeast() - place.margin < depths;
            if (collision::GetBits(matters) == 0)
                continue;
            value = way.GetValue(tolerance, matters);
        }
        else
        {
            // These tests can only skip the whole group; single lanes are sorted out by isNearer.
            if (sweep.hasTwoLines &&
                collision::GetBits(matters & (GetLineDistance(sweep, seen) - place.margin < depths)) == 0)
                continue;
            if (sweep.isLevel && IsEndTooHigh(sweep, seen.z, depths, causes))
                continue;
            value = FindNearest(sweep, seen, tolerance).value;
        }
        // Depths are kept no deeper than the band, with cause 0 there: with a band of 2, -3.5
        // becomes -2 of cause 0. So such a vertex looks the same whichever sweep got there, and
        // findNear passes over it from then on.
        value = Max(value, Lanes{} - place.band);
        const Integers<Lanes> cause =
            value > -place.band ? Integers<Lanes>{} + static_cast<int>(sweep.cause) : Integers<Lanes>{};
        // At equal depth the smaller cause wins, so it doesn't matter which sweep comes first.
        const auto isNearer = matters & ((value < depths) | ((value == depths) & (cause < causes)));
        if (collision::GetBits(isNearer) == 0)
            continue;
        hasChanged = true;
        Store(isNearer ? value : depths, &block.depths[first]);
        causes = isNearer ? cause : causes;
        std::memcpy(&block.causes[first], &causes, sizeof causes);
    }
    return hasChanged;
}

template <class Lanes>
[[gnu::always_inline]] inline bool TouchesBlock(const LocalSweep& sweep, const Plane& plane, const BlockPlace& place,
                                                const TouchDepths& limits, const Block& block) noexcept
{
    // Taking off the margin makes the test with the plane pass rather too much than too little;
    // FindNearest decides on the rest.
    const float least = limits.contact - place.margin;
    for (std::size_t first = 0; first < Block::VertexCount; first += LaneCount<Lanes>)
    {
        const Lanes depths = Load<Lanes>(&block.depths[first]);
        const Vectors<Lanes> offset = GetOffsets<Lanes>(first, place.cell);
        if (collision::GetBits((depths > 0.0F) & (GetHeight(plane, offset) + least < depths)) == 0)
            continue;
        const Lanes value = FindNearest(sweep, See(sweep, place, offset), limits.values).value;
        // One vertex is enough. Only those with a depth above 0 count, and nothing in the block is
        // changed.
        if (collision::GetBits((depths > 0.0F) & (value - sweep.reach + limits.contact < depths)) != 0)
            return true;
    }
    return false;
}

bool IsBelowEndPlain(const LocalSweep& sweep, const Places& places)
{
    return AreBelowEnd<FourFloats>(sweep, places);
}

void MeasurePlain(const LocalSweep& sweep, const Places& places, float tolerance, Bounds& bounds)
{
    MeasurePlaces<FourFloats>(sweep, places, tolerance, bounds);
}

Reached ReachPlain(const Bounds& bounds, const Cubes& cubes)
{
    return ReachCubes<FourFloats>(bounds, cubes);
}

std::size_t DropAbovePlain(std::span<Candidate> candidates, const Places& offsets, const Row& heights,
                           std::uint32_t kept)
{
    return DropPlanesAbove<FourFloats>(candidates, offsets, heights, kept);
}

bool CutPlain(const LocalSweep& sweep, const Plane& plane, const BlockPlace& place, float tolerance, Block& block)
{
    return CutBlock<FourFloats>(sweep, plane, place, tolerance, block);
}

bool TouchesPlain(const LocalSweep& sweep, const Plane& plane, const BlockPlace& place, const TouchDepths& depths,
                  const Block& block)
{
    return TouchesBlock<FourFloats>(sweep, plane, place, depths, block);
}

// The templates are always inlined and so take on the wrapper's target: AVX2 instructions stay
// within these functions, which must not be called where the processor lacks them.
[[gnu::target("avx2")]] void MeasureAvx2(const LocalSweep& sweep, const Places& places, float tolerance, Bounds& bounds)
{
    MeasurePlaces<EightFloats>(sweep, places, tolerance, bounds);
}

[[gnu::target("avx2")]] Reached ReachAvx2(const Bounds& bounds, const Cubes& cubes)
{
    return ReachCubes<EightFloats>(bounds, cubes);
}

[[gnu::target("avx2")]] std::size_t DropAboveAvx2(std::span<Candidate> candidates, const Places& offsets,
                                                  const Row& heights, std::uint32_t kept)
{
    return DropPlanesAbove<EightFloats>(candidates, offsets, heights, kept);
}

[[gnu::target("avx2")]] bool CutAvx2(const LocalSweep& sweep, const Plane& plane, const BlockPlace& place,
                                     float tolerance, Block& block)
{
    return CutBlock<EightFloats>(sweep, plane, place, tolerance, block);
}

[[gnu::target("avx2")]] bool TouchesAvx2(const LocalSweep& sweep, const Plane& plane, const BlockPlace& place,
                                         const TouchDepths& depths, const Block& block)
{
    return TouchesBlock<EightFloats>(sweep, plane, place, depths, block);
}

[[gnu::target("avx2")]] bool IsBelowEndAvx2(const LocalSweep& sweep, const Places& places)
{
    return AreBelowEnd<EightFloats>(sweep, places);
}

} // namespace

const Carving& GetPlainCarving() noexcept
{
    static constexpr Carving carving = {
        MeasurePlain, ReachPlain, DropAbovePlain, CutPlain, TouchesPlain, IsBelowEndPlain};
    return carving;
}

const Carving& GetCarving() noexcept
{
    static constexpr Carving fast = {MeasureAvx2, ReachAvx2, DropAboveAvx2, CutAvx2, TouchesAvx2, IsBelowEndAvx2};
    // The processor is asked once, at the first call; other threads that come meanwhile wait for
    // the answer. Both tables are static, so the reference lasts.
    static const bool isFast = __builtin_cpu_supports("avx2") != 0;
    return isFast ? fast : GetPlainCarving();
}

}
