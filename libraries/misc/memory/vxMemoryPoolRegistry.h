#pragma once

#include <misc/core/vxAutoPointer.h>
#include <misc/memory/vxMemoryHeap.h>
#include <misc/memory/vxMemoryPool.h>

#include <cstddef>

/// Finds the memory in which a thread keeps its moves, so that threads don't wait for one another.
///
/// A thread's share ends with the thread. What was made from it may live on, also beyond the end of main: every list
/// and array holds on to its own pool or heap.
class ROVAN_API vxMemoryPoolRegistry
{
public:
    /// The run-time moves of operations.
    [[nodiscard]] static vxMemoryPoolRegistry& ForOperations() noexcept;
    /// The moves that the host hands in.
    [[nodiscard]] static vxMemoryPoolRegistry& ForGeometry() noexcept;
    /// What the posting engine makes.
    [[nodiscard]] static vxMemoryPoolRegistry& ForPosting() noexcept;

    vxMemoryPoolRegistry(const vxMemoryPoolRegistry&) = delete;
    vxMemoryPoolRegistry& operator=(const vxMemoryPoolRegistry&) = delete;

    /// The calling thread's pool of this node size.
    [[nodiscard]] misc::vxAutoPointer<vxMemoryPool> GetPoolForSize(std::size_t nodeSize);

    /// The calling thread's heap for the value arrays of its moves.
    [[nodiscard]] misc::vxAutoPointer<misc::vxMemoryHeap> GetThreadHeap();

    /// Forgets the calling thread's pools and heap. Their memory goes back when the last list or array has let go.
    void ReleaseThreadPools() noexcept;

private:
    constexpr explicit vxMemoryPoolRegistry(std::size_t number) noexcept : m_number(number) {}

    std::size_t m_number;
};
