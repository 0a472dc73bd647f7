/*
 * Joins swept bodies to the material of a tile, one sweep after the other, each working on what
 * the ones before it left. The middles of the blocks are measured first, a row at a time, and only
 * blocks that the sweep may reach are read and measured at each vertex. A vertex keeps the greater
 * of its old and new depth, and blocks go back to the tile only if something in them changed.
 * Places are given relative to the centre of the tile, so the public Add has to set that before
 * anything is measured.
 */
#include <engines/verifier/core/TileAdder.h>

#include <engines/verifier/core/solidcarving.h>

#include <algorithm>
#include <numbers>

namespace verifier
{
namespace
{

// In cells; it is multiplied by the cell size where it is used.
constexpr float AdderTolerance = 0.0005F;
constexpr int Blocks = Lattice::TileBlocks;
// A row of blocks is measured in one call, one block for each entry of a Row.
static_assert(std::size_t{Blocks} == RowLength);

} // namespace

TileAdder::TileAdder(const Lattice& lattice, const Carving& carving)
    : m_lattice(lattice),
      m_carving(carving),
      m_cell(static_cast<float>(lattice.GetCell())),
      m_band(static_cast<float>(Band * lattice.GetCell()))
{
}

bool TileAdder::Add(Tile& tile, const Index& place, std::span<const Sweep* const> sweeps)
{
    m_centre = m_lattice.GetTileCentre(place);
    m_solids.clear();
    // Reaches from the centre to the corners of the tile after it has been widened by the band on
    // each side.
    const double radius = std::numbers::sqrt3 * (Lattice::TileSize / 2 + Band) * m_lattice.GetCell();
    bool hasChanged = false;
    for (const Sweep* const swept : sweeps)
    {
        const Sweep& sweep = *swept;
        if (sweep.solid == nullptr)
        {
            // The operator |= always evaluates its right side; with || the sweeps after the first
            // change would be skipped.
            hasChanged |= Add(tile, LocalSweep(sweep, m_centre, radius));
            continue;
        }
        m_solids.emplace_back(sweep, m_centre, radius, SolidView::WayTolerance * m_cell);
        hasChanged |= Add(tile, LocalSweep(sweep, m_solids.back()));
    }
    return hasChanged;
}

/// Looks at the middles of the blocks first, a row at a time.
bool TileAdder::Add(Tile& tile, const LocalSweep& sweep) const
{
    // The middle between the first and last vertex along an axis: with four vertices, numbered 0
    // to 3, it is 1.5.
    constexpr float half = (Block::Size - 1) / 2.0F;
    const float diagonal = half * std::numbers::sqrt3_v<float> * m_cell;
    const float slack = sweep.GetBend({}, static_cast<float>(Lattice::TileSize) * m_cell);
    // No vertex is further from the middle than the diagonal. Where the middle is at least this
    // far from the sweep, the vertices are at least a band away, and AddToBlock would pass over
    // them anyway. The slack makes up for the bend of sweeps without a solid.
    const float reach = diagonal + m_band + (sweep.solid != nullptr ? 0 : slack);
    bool hasChanged = false;
    const auto addToRow = [&](const Index& row)
    {
        Places middles;
        for (int x = 0; x < Blocks; ++x)
        {
            const auto i = static_cast<std::size_t>(x);
            middles.x[i] = GetOffset(static_cast<float>(x * Block::Size) + half);
            middles.y[i] = GetOffset(static_cast<float>(row[1] * Block::Size) + half);
            middles.z[i] = GetOffset(static_cast<float>(row[2] * Block::Size) + half);
        }
        Row values;
        Measure(sweep, middles, values);
        for (int x = 0; x < Blocks; ++x)
        {
            if (values[static_cast<std::size_t>(x)] >= reach)
                continue;
            const Index place = {x, row[1], row[2]};
            Block block;
            tile.Read(place, m_band, block);
            // Without this, a block that is merely near would be written back unchanged, and an
            // uncut one would take up memory for nothing.
            if (!AddToBlock(sweep, place, block))
                continue;
            tile.Write(place, m_band, block);
            hasChanged = true;
        }
    };
    // The range along x is a single step, so each call handles a whole row.
    ForEachIndex({0, 0, 0}, {0, Blocks - 1, Blocks - 1}, addToRow);
    return hasChanged;
}

bool TileAdder::AddToBlock(const LocalSweep& sweep, const Index& place, Block& block) const
{
    bool hasChanged = false;
    for (std::size_t first = 0; first < Block::VertexCount; first += RowLength)
    {
        Places places;
        for (std::size_t i = 0; i < RowLength; ++i)
        {
            const auto get = [&](std::size_t axis, std::size_t step)
            { return GetOffset(static_cast<float>(place[axis] * Block::Size) + static_cast<float>(step)); };
            // Vertices are numbered with x fastest, then y, then z. With four along each axis,
            // vertex 27 is x 3, y 2, z 1.
            const std::size_t vertex = first + i;
            places.x[i] = get(0, vertex % Block::Size);
            places.y[i] = get(1, vertex / Block::Size % Block::Size);
            places.z[i] = get(2, vertex / Block::Size / Block::Size);
        }
        Row values;
        Measure(sweep, places, values);
        for (std::size_t i = 0; i < RowLength; ++i)
        {
            // Measured values are negative inside the sweep, depths positive in material. With a
            // band of 2, a value of -0.5 gives depth 0.5, which replaces 0.2 but not 0.8; a value
            // of 3 gives -3 and is passed over.
            const float depth = std::min(-values[i], m_band);
            if (depth <= -m_band || depth < block.depths[first + i])
                continue;
            // Where the depth reaches the full band, no surface is near enough to have a cause,
            // just as in a block that is all material.
            const std::uint32_t cause = depth < m_band ? sweep.cause : NoCause;
            std::uint32_t& known = block.causes[first + i];
            // At equal depth the smaller cause, compared as signed, wins: 4 replaces 9, but 9
            // doesn't replace 4. So the order of the sweeps doesn't decide such ties, and adding
            // the same sweep again reports no change.
            if (depth == block.depths[first + i] &&
                static_cast<std::int32_t>(known) <= static_cast<std::int32_t>(cause))
                continue;
            block.depths[first + i] = depth;
            known = cause;
            hasChanged = true;
        }
    }
    return hasChanged;
}

void TileAdder::Measure(const LocalSweep& sweep, const Places& places, Row& values) const
{
    Bounds bounds;
    if (sweep.solid == nullptr)
        m_carving.measure(sweep, places, AdderTolerance * m_cell, bounds);
    else
        MeasurePlaces(*sweep.solid, m_centre, places, {4 * m_band, false}, bounds);
    values = bounds.value;
}

float TileAdder::GetOffset(float vertex) const noexcept
{
    // The centre lies halfway between the first and last vertex. In a tile of 32, vertex 0 is at
    // -15.5 cells and vertex 31 at 15.5. Fractions are allowed, as the middles of blocks need
    // them.
    return (vertex - (Lattice::TileSize - 1) / 2.0F) * m_cell;
}

}
