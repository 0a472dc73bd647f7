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

    /// Only while it isn't full.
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

/// Memory for nodes of one size, without a lock. An arena that becomes empty goes back to the system at once, except
/// the last one.
class NodeArenas
{
public:
    /// No larger than their alignment, so that a node's address tells where its arena starts.
    static constexpr std::size_t LargestArena = platform::MemoryBlock::Alignment;

    /// @param arenaSize of the first arenas; once they add up to LargestArena, that is the size of the next ones
    NodeArenas(std::size_t nodeSize, std::size_t arenaSize) noexcept;

    /// @throws vxException "Failed to allocate memory", also for nodes larger than an arena
    [[nodiscard]] void* Take();

    /// False, and nothing happens, for an address that lies in none of the arenas.
    [[nodiscard]] bool GiveBack(void* node) noexcept;

    void Clear() noexcept;
    [[nodiscard]] std::size_t GetArenaCount() const noexcept { return m_byStart.size(); }

private:
    using Arenas = std::list<vxMemoryPoolArena>;

    void AddArena();
    /// Makes the arena that holds the node the first one with room. False when there is none.
    bool SelectArena(const void* node) noexcept;

    std::size_t m_nodeSize;
    std::size_t m_arenaSize;
    std::size_t m_totalSize = 0;
    Arenas m_withRoom; ///< the first is the one used last: its memory is still in the processor's cache
    Arenas m_full;
    std::unordered_map<const std::byte*, Arenas::iterator> m_byStart;
};

} // namespace misc
