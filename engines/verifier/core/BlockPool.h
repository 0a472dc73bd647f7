#pragma once

#include <engines/verifier/core/PackedBlock.h>

#include <platform/MemoryBlock.h>

#include <deque>
#include <mutex>
#include <tuple>
#include <vector>

namespace verifier
{

/// Memory for blocks in large pages: a milled surface takes hundreds of megabytes, a little at a time. Any number of
/// threads may take and give back.
template <class T>
class SlabPool
{
public:
    using Slab = std::array<T, 4>; ///< few, for each tile has one that is half empty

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

/// The blocks of one tile that are stored in the same way. They stay where they are.
template <class T>
class BlockStore
{
public:
    explicit BlockStore(SlabPool<T>& pool) : m_pool(pool) {}
    BlockStore(const BlockStore& other);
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

/// One for each way to store a block, from the smallest on.
template <template <class> class Store>
using ForEachKind =
    std::tuple<Store<SmallBlock>, Store<MediumBlock>, Store<LargeBlock>, Store<FullBlock>, Store<WholeBlock>>;

/// What all tiles of a stock share.
using BlockPool = ForEachKind<SlabPool>;

/// All blocks of one tile, each in the least room that holds it.
class BlockStores
{
public:
    /// @param pool must outlive this
    explicit BlockStores(BlockPool& pool)
        : m_stores(std::apply([](auto&... pools) { return ForEachKind<BlockStore>(pools...); }, pool))
    {
    }

    /// @param band at which depths are cut off
    /// @returns the place of the block from now on
    [[nodiscard]] std::uint32_t Add(const Block& block, float band);
    void Remove(std::uint32_t place);
    void Read(std::uint32_t place, float band, Block& copy) const noexcept;

    /// A bit for each vertex that lies in the material.
    [[nodiscard]] std::uint64_t GetMaterial(std::uint32_t place) const noexcept;

private:
    static constexpr std::uint32_t KindCount = std::tuple_size_v<BlockPool>;

    ForEachKind<BlockStore> m_stores;
};

}
