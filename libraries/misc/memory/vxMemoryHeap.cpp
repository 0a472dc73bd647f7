#include <misc/memory/vxMemoryHeap.h>

#include <misc/core/vxException.h>

#include <algorithm>
#include <mutex>

namespace misc
{
namespace
{

constexpr std::size_t CountWords(std::size_t size)
{
    return (size + sizeof(void*) - 1) / sizeof(void*);
}

} // namespace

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
    const std::size_t wordCount = CountWords(size);
    const std::lock_guard lock(m_lock);
    if (m_byWordCount.size() <= wordCount)
        m_byWordCount.resize(wordCount + 1);
    std::unique_ptr<NodeArenas>& arenas = m_byWordCount[wordCount];
    if (arenas == nullptr)
    {
        const std::size_t nodeSize = wordCount * sizeof(void*);
        arenas = std::make_unique<NodeArenas>(nodeSize, std::max(m_initialSize, nodeSize));
    }
    return arenas->Take();
}

void vxMemoryHeap::Free(void* block, std::size_t size)
{
    if (block == nullptr)
        return;
    const std::size_t wordCount = CountWords(size);
    const std::lock_guard lock(m_lock);
    const bool isKnown = wordCount < m_byWordCount.size() && m_byWordCount[wordCount] != nullptr;
    if (!isKnown || !m_byWordCount[wordCount]->GiveBack(block))
        throw vxException(0, u"Failed to free memory");
}

} // namespace misc
