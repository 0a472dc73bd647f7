#pragma once

#include <engines/verifier/core/SolidView.h>
#include <engines/verifier/core/Tile.h>
#include <engines/verifier/core/carving.h>

#include <deque>

namespace verifier
{

/// Fills what bodies sweep with material, in one tile after the other.
class TileAdder
{
public:
    TileAdder(const Lattice& lattice, const Carving& carving);

    /// @returns whether anything has changed
    bool Add(Tile& tile, const Index& place, std::span<const Sweep* const> sweeps);

private:
    [[nodiscard]] bool Add(Tile& tile, const LocalSweep& sweep) const;
    [[nodiscard]] bool AddToBlock(const LocalSweep& sweep, const Index& place, Block& block) const;
    void Measure(const LocalSweep& sweep, const Places& places, Row& values) const;

    /// The way from the middle of the tile to a vertex along an axis.
    [[nodiscard]] float GetOffset(float vertex) const noexcept;

    const Lattice& m_lattice;
    const Carving& m_carving;
    float m_cell;
    float m_band;
    Vector m_centre;
    std::deque<SolidView> m_solids;
};

}
