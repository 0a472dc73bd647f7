#pragma once

#include <platform/export.h>

#include <misc/memory/NodeArenas.h>
#include <misc/memory/SpinLock.h>

#include <cstddef>

/// Nodes of one size for the lists of a thread. Any thread may take them and give them back.
///
/// Memory comes from the system, never from the general heap, and goes back as soon as a whole arena is empty; the last
/// arena stays as long as the pool.
class ROVAN_API vxMemoryPool
{
public:
    explicit vxMemoryPool(std::size_t nodeSize) noexcept;
    vxMemoryPool(const vxMemoryPool&) = delete;
    vxMemoryPool& operator=(const vxMemoryPool&) = delete;
    ~vxMemoryPool();

    /// @throws misc::vxException "Allocation request size too big" above the node size, "Failed to allocate memory"
    [[nodiscard]] void* Alloc(std::size_t size);

    /// Null is ignored. A node must not be given back twice: nothing notices.
    /// @throws misc::vxException "vxMemoryPool::Free: Node not allocated by one of our arenas"
    void Free(void* node);

    /// Takes back all nodes at once, in use or not.
    void Clear() noexcept;

    [[nodiscard]] std::size_t GetNodeSize() const noexcept { return m_nodeSize; }
    [[nodiscard]] std::size_t GetArenaCount() const noexcept;

private:
    std::size_t m_nodeSize;
    mutable misc::SpinLock m_lock; ///< guards the arenas
    misc::ArenaIndex m_index;
    misc::NodeArenas m_arenas;
};
