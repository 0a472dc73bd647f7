/*
 * Narrows down the tiles a sweep has to look at, first to a box of tile numbers, then by a test
 * for each tile. For a turning stock the sweep's box holds the place along the turning line in x
 * and the distance from that line in y. So FindRange lays its box around the whole ring, and
 * MayReach leaves out tiles too near to the line or too far from it. Without turning, the box
 * alone decides.
 */
#pragma once

#include <engines/verifier/core/Field.h>
#include <engines/verifier/core/Sweep.h>

#include <algorithm>
#include <numbers>

namespace verifier
{

/// A box of tiles, empty at first.
struct TileRange
{
    Index first = {0, 0, 0};
    Index last = {-1, -1, -1};

    /// The number of tiles along each axis.
    [[nodiscard]] Index GetSize() const noexcept
    {
        return {last[0] - first[0] + 1, last[1] - first[1] + 1, last[2] - first[2] + 1};
    }

    [[nodiscard]] bool IsEmpty() const noexcept
    {
        return last[0] < first[0] || last[1] < first[1] || last[2] < first[2];
    }

    [[nodiscard]] std::size_t GetCount() const noexcept
    {
        const Index size = GetSize();
        // Boxes that lie apart can have a common box with negative sizes, two of which would
        // multiply to a positive count.
        return IsEmpty() ? 0
                         : static_cast<std::size_t>(size[0]) * static_cast<std::size_t>(size[1]) *
                               static_cast<std::size_t>(size[2]);
    }

    /// The number of a tile within the box, x fastest.
    [[nodiscard]] std::uint32_t GetPlace(const Index& tile) const noexcept
    {
        const Index size = GetSize();
        // The tile must lie in the box. In one of 4 by 3 by 2 tiles from (1, 1, 1), tile (2, 3, 2)
        // gets (1 * 3 + 2) * 4 + 1 = 21.
        return static_cast<std::uint32_t>(((tile[2] - first[2]) * size[1] + tile[1] - first[1]) * size[0] + tile[0] -
                                          first[0]);
    }

    [[nodiscard]] TileRange GetCommon(const TileRange& other) const noexcept
    {
        TileRange common;
        for (std::size_t axis = 0; axis < 3; ++axis)
        {
            common.first[axis] = std::max(first[axis], other.first[axis]);
            common.last[axis] = std::min(last[axis], other.last[axis]);
        }
        return common;
    }

    void Extend(const TileRange& other) noexcept
    {
        // The ends of an empty box are no real tiles: its first of 0 would stretch a box that
        // starts at 5.
        if (other.IsEmpty())
            return;
        if (IsEmpty())
            *this = other;
        for (std::size_t axis = 0; axis < 3; ++axis)
        {
            first[axis] = std::min(first[axis], other.first[axis]);
            last[axis] = std::max(last[axis], other.last[axis]);
        }
    }
};

/// Where a sweep may change vertices.
class TileFinder
{
public:
    TileFinder(const Lattice& lattice, const Sweep& sweep) : m_lattice(lattice), m_sweep(sweep), m_box(sweep.box)
    {
        m_box.Inflate(Band * lattice.GetCell() * Vector{1, 1, 1});
        if (!sweep.IsTurned())
            return;
        // MayReach looks at the centre of a tile only, so the ring grows both ways by half a
        // tile's diagonal.
        constexpr double halfDiagonal = std::numbers::sqrt3 * Lattice::TileSize / 2;
        const double reach = halfDiagonal * lattice.GetCell();
        // Squaring a negative radius would make a hole where there is none: -2 would become 4.
        const double nearest = std::max(0.0, m_box.min.y - reach);
        m_squaredNearest = nearest * nearest;
        m_squaredFurthest = (m_box.max.y + reach) * (m_box.max.y + reach);
        m_foot = sweep.turningLine.GetFoot();
    }

    [[nodiscard]] TileRange FindRange() const
    {
        const auto [first, last] = m_lattice.FindTiles(GetBox());
        return {first, last};
    }

    /// False in the middle of a ring.
    [[nodiscard]] bool MayReach(const Index& tile) const
    {
        if (!m_sweep.IsTurned())
            return true;
        const Vector seen = m_lattice.GetTileCentre(tile) - m_foot;
        const auto axis = cadcam::Axes<Vector>[static_cast<std::size_t>(m_sweep.turningLine.axis)];
        // Without the part along the line, the squared distance from it is left: (3, 4, 12) along
        // z gives 169 - 144 = 25.
        const double squaredDistance = Dot(seen, seen) - seen.*axis * (seen.*axis);
        return squaredDistance >= m_squaredNearest && squaredDistance <= m_squaredFurthest;
    }

private:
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

    // Lattice and sweep are only referred to and must outlive the finder.
    const Lattice& m_lattice;
    const Sweep& m_sweep;
    cadcam::BoundingBox<Vector> m_box;

    // From the line of a turning stock to the middles of tiles that are reached.
    double m_squaredNearest = 0;
    double m_squaredFurthest = 0;
    Vector m_foot;
};

}
