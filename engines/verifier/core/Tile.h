#pragma once

#include <engines/verifier/core/BinaryFile.h>
#include <engines/verifier/core/BlockPool.h>
#include <engines/verifier/core/StockShape.h>

#include <functional>
#include <memory>
#include <vector>

namespace verifier
{

/// A tile of the lattice, in blocks. Only those that have got a new surface take up memory.
class Tile
{
public:
    static constexpr int Size = Lattice::TileBlocks;
    static constexpr std::size_t BlockCount = Lattice::BlocksPerTile;

    /// The tile begins as it was before anything was cut.
    /// @param region of the tile
    /// @param pool must outlive the tile
    Tile(const StockShape& shape, const Index& place, Region region, BlockPool& pool);
    Tile(const Tile&) = default;
    Tile& operator=(const Tile&) = delete;

    [[nodiscard]] bool IsAir(std::size_t block) const noexcept { return m_places[block] == Air; }
    [[nodiscard]] bool IsAir() const noexcept { return m_airCount == BlockCount; }

    /// What the block is as a whole; in air and in material, all of its vertices are alike.
    [[nodiscard]] Region GetRegion(const Index& block) const noexcept
    {
        const std::uint32_t place = m_places[Lattice::GetBlockNumber(block)];
        return place == Air ? Region::Air : place == Material ? Region::Material : Region::Surface;
    }

    /// Whether the block is still as in the shape, whose surface comes near to it.
    [[nodiscard]] bool IsUncut(const Index& block) const noexcept
    {
        return m_places[Lattice::GetBlockNumber(block)] == Uncut;
    }

    /// The block as it is; of one that isn't stored, what it would hold.
    /// @param band at which depths are cut off
    void Read(const Index& block, float band, Block& copy) const;

    /// A bit for each vertex of the block that lies in the material. Takes far less time than reading the block.
    [[nodiscard]] std::uint64_t GetMaterial(const Index& block) const;

    /// Whether all of the blocks from the first to the last are air.
    [[nodiscard]] bool IsAir(const Index& first, const Index& last) const noexcept;

    /// Puts the block in place. One without a surface gives its memory back.
    void Write(const Index& block, float band, const Block& changed);

    /// @param change is called for each block that is stored, before it gets its place in the copy
    void CopyTo(Tile& copy, float band, const std::function<void(Block&)>& change) const;

    /// The moves that are known in the tile, some of them several times.
    void AppendCauses(std::vector<std::uint32_t>& causes) const;

    void Save(BinaryWriter& file, float band) const;

    /// @param isKnown whether a cause is one that the stock remembers
    /// @throws misc::vxException for what can't be
    void Load(BinaryReader& file, float band, const std::function<bool(std::uint32_t)>& isKnown);

private:
    static constexpr std::uint32_t Air = 0;
    static constexpr std::uint32_t Material = 1;
    static constexpr std::uint32_t Uncut = 2;       ///< near the surface of the shape
    static constexpr std::uint32_t FirstStored = 3; ///< then the places of those that are

    void SetPlace(std::size_t block, std::uint32_t place) noexcept;

    const StockShape& m_shape;
    Index m_place;
    std::array<std::uint16_t, BlockCount> m_places;
    std::size_t m_airCount;
    BlockStores m_blocks;
};

}
