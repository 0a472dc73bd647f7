#pragma once

#include <engines/verifier/core/Block.h>

namespace verifier
{

/// What there is to be kept of a block: mostly less than half of its vertices come near a surface. Of the others, which
/// have no cause and are cut off at the band, only the side counts.
struct BlockContent
{
    static constexpr std::size_t MostCauses = 16;

    /// @param band at which depths are cut off
    BlockContent(const Block& block, float band) noexcept;

    std::uint64_t material = 0; ///< a bit for each vertex that lies in it
    std::uint64_t near = 0;     ///< and for each that has a cause
    std::size_t nearCount;
    std::size_t causeCount = 0;
    bool isPlain = false; ///< neither has it too many causes, nor other depths where there is none

    std::array<std::uint32_t, MostCauses> causes;
    std::array<std::uint8_t, Block::VertexCount + 1>
        places; ///< in this list, for one vertex with a cause after the other; then a 0
};

/// A block with so many vertices near a surface at most, and so many causes.
template <std::size_t Vertices, std::size_t Causes>
class PackedBlock
{
public:
    [[nodiscard]] static bool Holds(const BlockContent& content) noexcept
    {
        return content.isPlain && content.nearCount <= Vertices && content.causeCount <= Causes;
    }
    void Pack(const Block& block, const BlockContent& content) noexcept;
    void Unpack(float band, Block& block) const noexcept;

    /// A bit for each vertex that lies in it.
    [[nodiscard]] std::uint64_t GetMaterial() const noexcept { return m_material; }

private:
    std::uint64_t m_material;
    std::uint64_t m_near;
    std::array<float, Vertices> m_depths;
    std::array<std::uint32_t, Causes> m_causes;
    std::array<std::uint8_t, Vertices / 2> m_places; ///< of the causes of two vertices
};

/// Any other.
class WholeBlock
{
public:
    [[nodiscard]] static bool Holds(const BlockContent& /*content*/) noexcept { return true; }
    void Pack(const Block& block, const BlockContent& content) noexcept
    {
        m_block = block;
        m_material = content.material;
    }
    void Unpack(float /*band*/, Block& block) const noexcept { block = m_block; }
    [[nodiscard]] std::uint64_t GetMaterial() const noexcept { return m_material; }

private:
    Block m_block;
    std::uint64_t m_material;
};

using SmallBlock = PackedBlock<16, 6>;
using MediumBlock = PackedBlock<32, 8>;
using LargeBlock = PackedBlock<48, 8>;
using FullBlock = PackedBlock<Block::VertexCount, BlockContent::MostCauses>;

}
