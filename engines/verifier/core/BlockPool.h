#pragma once

#include <engines/verifier/core/Block.h>

#include <platform/MemoryBlock.h>

#include <deque>
#include <mutex>
#include <vector>

namespace verifier
{

/// A block in which few moves meet, as in nearly all.
struct PackedBlock
{
    static constexpr std::size_t MostCauses = 16;

    alignas(32) Block::Depths depths;
    std::array<std::uint8_t, Block::VertexCount> places; ///< of each vertex' cause in the list
    std::array<std::uint32_t, MostCauses> causes;

    /// @returns false for a block with too many causes
    [[nodiscard]] bool Pack(const Block& block) noexcept;
    void Unpack(Block& block) const noexcept;
};

/// Memory for blocks in large pages: a milled surface takes hundreds of megabytes, a little at a time. Any number of
/// threads may take and give back.
template <class T>
class SlabPool
{
public:
    using Slab = std::array<T, 8>;

    /// @returns one whose content is anything
    [[nodiscard]] Slab& Take();
    void GiveBack(Slab& slab) noexcept;

    /// Of all its memory, in bytes.
    [[nodiscard]] std::size_t GetSize() const;

private:
    mutable std::mutex m_mutex;
    std::deque<platform::MemoryBlock> m_memory;
    std::vector<Slab*> m_free; ///< with room for all that there are
};

/// What all tiles of a stock share.
struct BlockPool
{
    SlabPool<PackedBlock> packed;
    SlabPool<Block> whole;
};

/// The blocks of one tile. They stay where they are.
template <class T>
class BlockStore
{
public:
    explicit BlockStore(SlabPool<T>& pool) : m_pool(pool) {}
    BlockStore(const BlockStore&) = delete;
    BlockStore& operator=(const BlockStore&) = delete;
    ~BlockStore();

    [[nodiscard]] std::uint32_t Add();
    void Remove(std::uint32_t number) { m_free.push_back(number); }
    [[nodiscard]] T& Get(std::uint32_t number) const noexcept
    {
        return (*m_slabs[number / SlabSize])[number % SlabSize];
    }

private:
    static constexpr std::uint32_t SlabSize = std::tuple_size_v<typename SlabPool<T>::Slab>;

    SlabPool<T>& m_pool;
    std::vector<typename SlabPool<T>::Slab*> m_slabs;
    std::vector<std::uint32_t> m_free;
};

}
