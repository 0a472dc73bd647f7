/*
 * Serves blocks of differing sizes by rounding each up to whole pointers and keeping one
 * NodeArenas for each word count, made on first use. They share one index, so Free needs only the
 * address.
 */
#include <misc/memory/vxMemoryHeap.h>

#include <misc/core/vxException.h>

#include <algorithm>
#include <mutex>

namespace misc
{
vxMemoryHeap::vxMemoryHeap(std::size_t initialSize) : m_initialSize(initialSize)
{
    if (initialSize > NodeArenas::LargestArena)
        throw vxException(0, u"misc::vxMemoryHeap::vxMemoryHeap: Failed to create private heap");
}

vxMemoryHeap::~vxMemoryHeap() = default;

void* vxMemoryHeap::Allocate(std::size_t size)
{
    if (size > NodeArenas::LargestArena)
        throw vxException(0, u"Failed to allocate memory");
    // With 8-byte pointers 20 bytes make 3 words. The check above also keeps this sum from
    // overflowing.
    const std::size_t wordCount = (size + sizeof(void*) - 1) / sizeof(void*);
    const std::lock_guard lock(m_lock);
    if (m_byWordCount.size() <= wordCount)
        m_byWordCount.resize(wordCount + 1);
    std::unique_ptr<NodeArenas>& arenas = m_byWordCount[wordCount];
    if (arenas == nullptr)
    {
        const std::size_t nodeSize = wordCount * sizeof(void*);
        // An arena must hold at least one node: 1,024-byte nodes with an initial size of 512 start
        // with arenas of 1,024.
        arenas = std::make_unique<NodeArenas>(nodeSize, std::max(m_initialSize, nodeSize), m_index);
    }
    return arenas->Take();
}

void vxMemoryHeap::Free(void* block)
{
    if (block == nullptr)
        return;
    const std::lock_guard lock(m_lock);
    if (!m_index.GiveBack(block))
        throw vxException(0, u"Failed to free memory");
}

} // namespace misc
