#include <misc/memory/NodeArenas.h>

#include <misc/core/vxException.h>

#include <algorithm>
#include <cstdint>
#include <functional>
#include <new>
#include <sanitizer/asan_interface.h>

namespace misc
{
// To the address sanitizer, free nodes are forbidden ground: it finds who still uses an erased element.

vxMemoryPoolArena::vxMemoryPoolArena(std::size_t size, std::size_t nodeSize)
    : m_block(size), m_nodeSize(nodeSize), m_nodeCount(size / nodeSize), m_untouched(m_block.GetStart())
{
    ASAN_POISON_MEMORY_REGION(m_block.GetStart(), m_block.GetSize());
}

vxMemoryPoolArena::~vxMemoryPoolArena()
{
    ASAN_UNPOISON_MEMORY_REGION(m_block.GetStart(), m_block.GetSize());
}

bool vxMemoryPoolArena::Holds(const void* node) const noexcept
{
    const std::less<const void*> isBefore;
    return !isBefore(node, GetStart()) && isBefore(node, GetStart() + m_nodeCount * m_nodeSize);
}

void* vxMemoryPoolArena::Take() noexcept
{
    ++m_usedCount;
    void* const node = m_free != nullptr ? static_cast<void*>(m_free) : m_untouched;
    ASAN_UNPOISON_MEMORY_REGION(node, m_nodeSize);
    if (m_free != nullptr)
        m_free = m_free->next;
    else
        m_untouched += m_nodeSize;
    return node;
}

void vxMemoryPoolArena::GiveBack(void* node) noexcept
{
    --m_usedCount;
    m_free = new (node) FreeNode{m_free};
    ASAN_POISON_MEMORY_REGION(node, m_nodeSize);
}

NodeArenas::NodeArenas(std::size_t nodeSize, std::size_t arenaSize) noexcept
    : m_nodeSize(std::max<std::size_t>(1, (nodeSize + sizeof(void*) - 1) / sizeof(void*)) * sizeof(void*)),
      m_arenaSize(arenaSize)
{
}

void* NodeArenas::Take()
{
    if (m_withRoom.empty())
        AddArena();
    vxMemoryPoolArena& arena = m_withRoom.front();
    void* const node = arena.Take();
    if (arena.IsFull())
        m_full.splice(m_full.begin(), m_withRoom, m_withRoom.begin());
    return node;
}

void NodeArenas::AddArena()
{
    // A short list costs little, and a long one seldom asks the system.
    const std::size_t size = m_totalSize < LargestArena ? m_arenaSize : LargestArena;
    try
    {
        if (m_nodeSize > m_arenaSize)
            throw std::bad_alloc();
        Arenas added;
        added.emplace_back(size, m_nodeSize);
        m_byStart.emplace(added.front().GetStart(), added.begin());
        m_withRoom.splice(m_withRoom.begin(), added);
        m_totalSize += size;
    }
    catch (const std::exception&)
    {
        throw vxException(0, u"Failed to allocate memory");
    }
}

bool NodeArenas::SelectArena(const void* node) noexcept
{
    if (!m_withRoom.empty() && m_withRoom.front().Holds(node))
        return true;
    const std::size_t offset = reinterpret_cast<std::uintptr_t>(node) % LargestArena;
    const auto found = m_byStart.find(static_cast<const std::byte*>(node) - offset);
    if (found == m_byStart.end() || !found->second->Holds(node))
        return false;
    m_withRoom.splice(m_withRoom.begin(), found->second->IsFull() ? m_full : m_withRoom, found->second);
    return true;
}

bool NodeArenas::GiveBack(void* node) noexcept
{
    if (!SelectArena(node))
        return false;
    vxMemoryPoolArena& arena = m_withRoom.front();
    arena.GiveBack(node);
    if (arena.IsEmpty() && GetArenaCount() > 1)
    {
        m_totalSize -= arena.GetSize();
        m_byStart.erase(arena.GetStart());
        m_withRoom.pop_front();
    }
    return true;
}

void NodeArenas::Clear() noexcept
{
    m_byStart.clear();
    m_withRoom.clear();
    m_full.clear();
    m_totalSize = 0;
}

} // namespace misc
