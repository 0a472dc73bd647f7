#pragma once

#include <engines/verifier/core/Block.h>

#include <cadcam/values/BoundingBox.h>

#include <array>

namespace verifier
{

using Vector = cadcam::vxTPoint3d<double>;
using Index = std::array<int, 3>;

/// The points at which the stock is kept, in tiles of 32 x 32 x 32.
class Lattice
{
public:
    static constexpr int TileSize = 32;
    static constexpr int TileBlocks = TileSize / Block::Size; ///< along each axis
    static constexpr std::size_t BlocksPerTile = std::size_t{TileBlocks} * TileBlocks * TileBlocks;

    /// Leaves some cells around the room. Its sides, and whatever lies at round distances from them, never fall on
    /// points of the lattice: there, rounding would decide what is air.
    /// @throws misc::vxException for a room without size, and for more tiles than can be handled
    Lattice(const cadcam::BoundingBox<Vector>& room, double cell);

    [[nodiscard]] double GetCell() const noexcept { return m_cell; }
    [[nodiscard]] const Index& GetTileCounts() const noexcept { return m_tileCounts; }
    [[nodiscard]] std::size_t GetTileCount() const noexcept
    {
        return static_cast<std::size_t>(m_tileCounts[0]) * static_cast<std::size_t>(m_tileCounts[1]) *
               static_cast<std::size_t>(m_tileCounts[2]);
    }

    [[nodiscard]] bool HasTile(const Index& tile) const noexcept
    {
        bool isThere = true;
        for (std::size_t axis = 0; axis < 3; ++axis)
            isThere &= tile[axis] >= 0 && tile[axis] < m_tileCounts[axis];
        return isThere;
    }
    [[nodiscard]] std::size_t GetNumber(const Index& tile) const noexcept
    {
        return static_cast<std::size_t>((tile[2] * m_tileCounts[1] + tile[1]) * m_tileCounts[0] + tile[0]);
    }
    [[nodiscard]] Index GetTile(std::size_t number) const noexcept;

    [[nodiscard]] static constexpr std::size_t GetBlockNumber(const Index& block) noexcept
    {
        return static_cast<std::size_t>((block[2] * TileBlocks + block[1]) * TileBlocks + block[0]);
    }

    /// The place of the vertex with that number along each axis.
    [[nodiscard]] Vector GetPlace(const Index& vertex) const noexcept
    {
        return m_origin + m_cell * Vector{double(vertex[0]), double(vertex[1]), double(vertex[2])};
    }
    [[nodiscard]] Vector GetTileCentre(const Index& tile) const noexcept;

    /// The box reaches from the first vertex to the last.
    [[nodiscard]] cadcam::BoundingBox<Vector> GetBox() const noexcept
    {
        const auto getLast = [&](std::size_t axis) { return m_tileCounts[axis] * TileSize - 1; };
        return {m_origin, GetPlace({getLast(0), getLast(1), getLast(2)})};
    }

    /// Whether a surface may lie anywhere in the box: at the sides, there is no place for any.
    [[nodiscard]] bool HasPlaceFor(const cadcam::BoundingBox<Vector>& box) const noexcept;

    /// The vertices in the box, from the first to the last along each axis. The last lies before the first when there
    /// are none.
    [[nodiscard]] std::array<Index, 2> FindVertices(const cadcam::BoundingBox<Vector>& box) const noexcept;

    /// The tiles with vertices in the box, from the first to the last along each axis. The last lies before the first
    /// when there are none.
    [[nodiscard]] std::array<Index, 2> FindTiles(const cadcam::BoundingBox<Vector>& box) const noexcept;

private:
    Vector m_origin; ///< of the first vertex
    double m_cell;
    Index m_tileCounts{};
};

/// Calls the function for each index from the first to the last, x fastest.
template <class Function>
void ForEachIndex(const Index& first, const Index& last, const Function& function)
{
    for (int z = first[2]; z <= last[2]; ++z)
        for (int y = first[1]; y <= last[1]; ++y)
            for (int x = first[0]; x <= last[0]; ++x)
                function(Index{x, y, z});
}

}
