/*
 * Gives each thread its own pools and heap, separately for each registry. A registry holds only a
 * number, which picks its slot in the calling thread's share, so the lookup needs no lock. Pools
 * and heap are made on first demand and handed out as pointers that keep them alive after the
 * share is gone.
 */
#include <misc/memory/vxMemoryPoolRegistry.h>

#include <array>
#include <vector>

namespace
{

// Must stay above the highest number given to a registry below, since the slot is taken without a
// range check.
constexpr std::size_t RegistryCount = 3;
constexpr std::size_t InitialHeapSize = 0x20000;

struct vxMemoryPoolThreadData
{
    misc::vxAutoPointer<misc::vxMemoryHeap> heap;
    std::vector<misc::vxAutoPointer<vxMemoryPool>> pools;
};

/// Without a destructor, so that what still runs at the end of a thread can ask.
thread_local bool hasThreadEnded = false;

struct ThreadShare
{
    // The body runs before byRegistry is destroyed, so calls made during that destruction already
    // get null.
    ~ThreadShare() { hasThreadEnded = true; }
    std::array<vxMemoryPoolThreadData, RegistryCount> byRegistry;
};

/// Null while the thread, or the process, clears up after itself: then everybody gets memory of his own.
vxMemoryPoolThreadData* GetThreadData(std::size_t registry)
{
    thread_local ThreadShare share;
    return hasThreadEnded ? nullptr : &share.byRegistry[registry];
}

} // namespace

vxMemoryPoolRegistry& vxMemoryPoolRegistry::ForOperations() noexcept
{
    // Set up before any code runs and without a destructor to run, so it can be used during static
    // construction and destruction alike.
    static constinit vxMemoryPoolRegistry registry(0);
    return registry;
}

vxMemoryPoolRegistry& vxMemoryPoolRegistry::ForGeometry() noexcept
{
    static constinit vxMemoryPoolRegistry registry(1);
    return registry;
}

vxMemoryPoolRegistry& vxMemoryPoolRegistry::ForPosting() noexcept
{
    static constinit vxMemoryPoolRegistry registry(2);
    return registry;
}

misc::vxAutoPointer<vxMemoryPool> vxMemoryPoolRegistry::GetPoolForSize(std::size_t nodeSize)
{
    vxMemoryPoolThreadData* const data = GetThreadData(m_number);
    if (data == nullptr)
        return misc::MakeAutoPointer<vxMemoryPool>(nodeSize);
    // Compares the sizes as they were asked for, before rounding: 20 and 24 get two pools.
    for (const misc::vxAutoPointer<vxMemoryPool>& pool : data->pools)
        if (pool->GetNodeSize() == nodeSize)
            return pool;
    return data->pools.emplace_back(misc::MakeAutoPointer<vxMemoryPool>(nodeSize));
}

misc::vxAutoPointer<misc::vxMemoryHeap> vxMemoryPoolRegistry::GetThreadHeap()
{
    vxMemoryPoolThreadData* const data = GetThreadData(m_number);
    if (data == nullptr)
        return misc::MakeAutoPointer<misc::vxMemoryHeap>(InitialHeapSize);
    if (data->heap.IsNull())
        data->heap = misc::MakeAutoPointer<misc::vxMemoryHeap>(InitialHeapSize);
    return data->heap;
}

void vxMemoryPoolRegistry::ReleaseThreadPools() noexcept
{
    // Empties the slot but keeps it, so the next request from this thread starts with a new pool
    // or heap.
    if (vxMemoryPoolThreadData* const data = GetThreadData(m_number))
        *data = {};
}
