/*
 * Puts one NodeArenas and its index behind a spin lock, which is held for each take, return, clear
 * and count.
 */
#include <misc/memory/vxMemoryPool.h>

#include <misc/core/vxException.h>

#include <mutex>

namespace
{
constexpr std::size_t ArenaSize = 0x40000;
}

// m_arenas keeps a reference to m_index, so the index must stay declared before it.
vxMemoryPool::vxMemoryPool(std::size_t nodeSize) noexcept : m_nodeSize(nodeSize), m_arenas(nodeSize, ArenaSize, m_index)
{
}

vxMemoryPool::~vxMemoryPool() = default;

void* vxMemoryPool::Alloc(std::size_t size)
{
    // Smaller requests get a whole node. Needs no lock, as m_nodeSize doesn't change after
    // construction.
    if (size > m_nodeSize)
        throw misc::vxException(0, u"Allocation request size too big");
    const std::lock_guard lock(m_lock);
    return m_arenas.Take();
}

void vxMemoryPool::Free(void* node)
{
    if (node == nullptr)
        return;
    const std::lock_guard lock(m_lock);
    if (!m_index.GiveBack(node))
        throw misc::vxException(0, u"vxMemoryPool::Free: Node not allocated by one of our arenas");
}

void vxMemoryPool::Clear() noexcept
{
    const std::lock_guard lock(m_lock);
    m_arenas.Clear();
}

std::size_t vxMemoryPool::GetArenaCount() const noexcept
{
    const std::lock_guard lock(m_lock);
    return m_arenas.GetArenaCount();
}
