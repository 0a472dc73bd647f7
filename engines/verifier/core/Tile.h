#pragma once

#include <engines/verifier/core/Block.h>
#include <engines/verifier/core/Lattice.h>

#include <memory>
#include <vector>

namespace verifier
{

/// A tile of the lattice, in blocks. Only those near a surface take up memory.
class Tile
{
public:
    static constexpr int Size = Lattice::TileSize / Block::Size;
    static constexpr std::size_t BlockCount = std::size_t{Size} * Size * Size;

    /// All air or all material.
    explicit Tile(bool isMaterial);

    [[nodiscard]] static std::size_t GetNumber(const Index& block) noexcept
    {
        return static_cast<std::size_t>((block[2] * Size + block[1]) * Size + block[0]);
    }

    [[nodiscard]] bool IsAir(std::size_t block) const noexcept { return m_places[block] == Air; }
    [[nodiscard]] bool IsAir() const noexcept { return m_airCount == BlockCount; }

    /// The block as it is; of one that is all air or all material, what it would hold.
    /// @param band at which depths are cut off
    void Read(std::size_t block, float band, Block& copy) const noexcept;

    /// Whether all of the blocks from the first to the last are air.
    [[nodiscard]] bool IsAir(const Index& first, const Index& last) const noexcept;

    /// Puts the block in place. One without a surface gives its memory back.
    void Write(std::size_t block, float band, const Block& changed);

private:
    static constexpr std::uint32_t Air = 0;
    static constexpr std::uint32_t Material = 1;
    static constexpr std::uint32_t FirstStored = 2;
    static constexpr std::size_t SlabSize = 8;
    using Slab = std::array<Block, SlabSize>;

    void SetPlace(std::size_t block, std::uint32_t place) noexcept;
    [[nodiscard]] std::uint32_t Allocate();
    [[nodiscard]] Block& GetStored(std::uint32_t place) const noexcept
    {
        const std::size_t i = place - FirstStored;
        return (*m_slabs[i / SlabSize])[i % SlabSize];
    }

    std::array<std::uint32_t, BlockCount> m_places;
    std::size_t m_airCount;
    std::vector<std::unique_ptr<Slab>> m_slabs;
    std::vector<std::uint32_t> m_free;
};

}
