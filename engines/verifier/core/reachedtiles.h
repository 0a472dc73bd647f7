#pragma once

#include <engines/verifier/core/Field.h>
#include <engines/verifier/core/Sweep.h>

#include <numbers>

namespace verifier
{

/// Where a sweep may change vertices.
class TileFinder
{
public:
    TileFinder(const Lattice& lattice, const Sweep& sweep) : m_lattice(lattice), m_sweep(sweep), m_box(sweep.box)
    {
        m_box.Inflate(Band * lattice.GetCell() * Vector{1, 1, 1});
    }

    [[nodiscard]] cadcam::BoundingBox<Vector> GetBox() const
    {
        if (!m_sweep.IsTurned())
            return m_box;
        const TurningLine& line = m_sweep.turningLine;
        const Vector foot = line.GetFoot();
        cadcam::BoundingBox<Vector> ring;
        for (std::size_t i = 0; i < 3; ++i)
        {
            const auto axis = cadcam::Axes<Vector>[(static_cast<std::size_t>(line.axis) + i) % 3];
            ring.min.*axis = i == 0 ? m_box.min.x : foot.*axis - m_box.max.y;
            ring.max.*axis = i == 0 ? m_box.max.x : foot.*axis + m_box.max.y;
        }
        return ring;
    }

    /// False in the middle of a ring.
    [[nodiscard]] bool MayReach(const Index& tile) const
    {
        if (!m_sweep.IsTurned())
            return true;
        constexpr double halfDiagonal = std::numbers::sqrt3 * Lattice::TileSize / 2;
        const double distance = Fold(m_lattice.GetTileCentre(tile), m_sweep.turningLine).y;
        const double reach = halfDiagonal * m_lattice.GetCell();
        return distance + reach >= m_box.min.y && distance - reach <= m_box.max.y;
    }

private:
    const Lattice& m_lattice;
    const Sweep& m_sweep;
    cadcam::BoundingBox<Vector> m_box;
};

/// Calls the function with the number of each tile that the sweep may reach.
/// @param isAdding so that air matters, too
void ForEachTile(const Field& field, const Sweep& sweep, bool isAdding, const auto& function)
{
    const Lattice& lattice = field.GetLattice();
    const TileFinder finder(lattice, sweep);
    const auto [first, last] = lattice.FindTiles(finder.GetBox());
    const auto look = [&](const Index& tile)
    {
        const std::size_t number = lattice.GetNumber(tile);
        if ((isAdding || field.GetRegion(number) != Region::Air) && finder.MayReach(tile))
            function(number);
    };
    ForEachIndex(first, last, look);
}

}
