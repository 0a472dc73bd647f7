#pragma once

#include <platform/export.h>

#include <misc/memory/NodeArenas.h>
#include <misc/memory/SpinLock.h>

#include <cstddef>
#include <memory>
#include <vector>

namespace misc
{

/// Memory for many short arrays that live and die together. Those of one length lie side by side, and whatever is still
/// in use goes back to the system with the heap. Any thread may allocate and free.
class ROVAN_API vxMemoryHeap
{
public:
    /// @param initialSize bytes with which each length of array starts; it grows as needed
    /// @throws vxException "Failed to create private heap" above NodeArenas::LargestArena
    explicit vxMemoryHeap(std::size_t initialSize);
    vxMemoryHeap(const vxMemoryHeap&) = delete;
    vxMemoryHeap& operator=(const vxMemoryHeap&) = delete;
    ~vxMemoryHeap();

    /// Memory with whatever stands in it, aligned for a pointer.
    /// @throws vxException "Failed to allocate memory", also above NodeArenas::LargestArena
    [[nodiscard]] void* Allocate(std::size_t size);

    /// Null is ignored.
    /// @throws vxException "Failed to free memory" for memory from elsewhere
    void Free(void* block);

private:
    std::size_t m_initialSize;
    SpinLock m_lock; ///< guards the arenas
    ArenaIndex m_index;
    std::vector<std::unique_ptr<NodeArenas>> m_byWordCount; ///< null where no such array was ever asked for
};

} // namespace misc
