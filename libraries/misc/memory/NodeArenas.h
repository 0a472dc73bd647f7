#pragma once

#include <platform/MemoryBlock.h>

#include <cstddef>
#include <list>
#include <unordered_map>

namespace misc
{

/// One block of memory, cut into nodes. New nodes come in ascending order, after those that were given back.
class vxMemoryPoolArena
{
public:
    vxMemoryPoolArena(std::size_t size, std::size_t nodeSize);
    vxMemoryPoolArena(const vxMemoryPoolArena&) = delete;
    vxMemoryPoolArena& operator=(const vxMemoryPoolArena&) = delete;
    ~vxMemoryPoolArena();

    [[nodiscard]] const std::byte* GetStart() const noexcept { return m_block.GetStart(); }
    [[nodiscard]] std::size_t GetSize() const noexcept { return m_block.GetSize(); }
    [[nodiscard]] bool Holds(const void* node) const noexcept;
    [[nodiscard]] bool IsEmpty() const noexcept { return m_usedCount == 0; }
    [[nodiscard]] bool IsFull() const noexcept { return m_usedCount == m_nodeCount; }

    /// May only be called while it isn't full.
    [[nodiscard]] void* Take() noexcept;
    void GiveBack(void* node) noexcept;

private:
    struct FreeNode
    {
        FreeNode* next;
    };

    platform::MemoryBlock m_block;
    std::size_t m_nodeSize;
    std::size_t m_nodeCount;
    std::size_t m_usedCount = 0;
    FreeNode* m_free = nullptr;
    std::byte* m_untouched; ///< from here on no node was ever handed out
};

class NodeArenas;

/// Knows to which arena an address belongs.
class ArenaIndex
{
public:
    using Arenas = std::list<vxMemoryPoolArena>;

    void Add(Arenas::iterator arena, NodeArenas& owner);
    void Remove(const vxMemoryPoolArena& arena) noexcept;

    /// False, and nothing happens, for an address that lies in none of the arenas.
    [[nodiscard]] bool GiveBack(void* node) noexcept;

private:
    struct Entry
    {
        Arenas::iterator arena;
        NodeArenas* owner;
    };

    [[nodiscard]] const Entry* Find(const void* node) noexcept;

    std::unordered_map<const std::byte*, Entry> m_byStart;
    const Entry* m_last = nullptr; ///< most often the next node lies there, too
};

/// Memory for nodes of one size, without a lock. An arena that becomes empty goes back to the system at once, except
/// the last one.
class NodeArenas
{
public:
    /// No larger than their alignment, so that a node's address tells where its arena starts.
    static constexpr std::size_t LargestArena = platform::MemoryBlock::Alignment;

    /// @param arenaSize of the first arenas; once they add up to LargestArena, that is the size of the next ones
    /// @param index takes the nodes back; it must live longer
    NodeArenas(std::size_t nodeSize, std::size_t arenaSize, ArenaIndex& index) noexcept;

    /// @throws vxException "Failed to allocate memory", also for nodes larger than an arena
    [[nodiscard]] void* Take();

    void Clear() noexcept;
    [[nodiscard]] std::size_t GetArenaCount() const noexcept { return m_withRoom.size() + m_full.size(); }

private:
    friend ArenaIndex;
    using Arenas = ArenaIndex::Arenas;

    void AddArena();
    void GiveBack(Arenas::iterator arena, void* node) noexcept;

    std::size_t m_nodeSize;
    std::size_t m_arenaSize;
    std::size_t m_totalSize = 0;
    Arenas m_withRoom; ///< the first is the one used last: its memory is still in the processor's cache
    Arenas m_full;
    ArenaIndex& m_index;
};

} // namespace misc
