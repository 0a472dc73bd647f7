/*
 * Hands out nodes of one size from large blocks and takes them back by address alone. NodeArenas
 * takes from the first arena that has room and adds one when none has. On the way back ArenaIndex
 * works out the arena from the address and passes the node to that arena's owner. The index keeps
 * list iterators, which stay valid because arenas change lists only by splicing. Nothing here
 * locks, so callers must.
 */
#include <misc/memory/NodeArenas.h>

#include <misc/core/vxException.h>

#include <algorithm>
#include <cstdint>
#include <functional>
#include <new>
#include <sanitizer/asan_interface.h>
#include <sanitizer/lsan_interface.h>

namespace misc
{
namespace
{

// To the address sanitizer, free nodes are forbidden ground: it finds who still uses an erased element. The others it
// must know, or it takes for lost what only they point to.
#if defined(__SANITIZE_ADDRESS__) || __has_feature(address_sanitizer)
void AddToSanitizer(const platform::MemoryBlock& block)
{
    ASAN_POISON_MEMORY_REGION(block.GetStart(), block.GetSize());
    __lsan_register_root_region(block.GetStart(), block.GetSize());
}
void RemoveFromSanitizer(const platform::MemoryBlock& block)
{
    __lsan_unregister_root_region(block.GetStart(), block.GetSize());
    ASAN_UNPOISON_MEMORY_REGION(block.GetStart(), block.GetSize());
}
#else
void AddToSanitizer(const platform::MemoryBlock&) {}
void RemoveFromSanitizer(const platform::MemoryBlock&) {}
#endif

} // namespace

vxMemoryPoolArena::vxMemoryPoolArena(std::size_t size, std::size_t nodeSize)
    : m_block(size), m_nodeSize(nodeSize), m_nodeCount(size / nodeSize), m_untouched(m_block.GetStart())
{
    AddToSanitizer(m_block);
}

vxMemoryPoolArena::~vxMemoryPoolArena()
{
    // Runs before m_block is destroyed, so the marks go while the memory is still ours.
    RemoveFromSanitizer(m_block);
}

bool vxMemoryPoolArena::Holds(const void* node) const noexcept
{
    const std::less<const void*> isBefore;
    // The end is that of the last whole node: 0x40000 bytes in nodes of 24 make 10,922 nodes, and
    // the 16 bytes left over belong to none.
    return !isBefore(node, GetStart()) && isBefore(node, GetStart() + m_nodeCount * m_nodeSize);
}

void* vxMemoryPoolArena::Take() noexcept
{
    ++m_usedCount;
    void* const node = m_free != nullptr ? static_cast<void*>(m_free) : m_untouched;
    // Must come before m_free->next is read, because that link lies inside the node.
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

void ArenaIndex::Add(Arenas::iterator arena, NodeArenas& owner)
{
    m_byStart.emplace(arena->GetStart(), Entry{arena, &owner});
}

void ArenaIndex::Remove(const vxMemoryPoolArena& arena) noexcept
{
    // It may point to the very entry that is erased next.
    m_last = nullptr;
    m_byStart.erase(arena.GetStart());
}

const ArenaIndex::Entry* ArenaIndex::Find(const void* node) noexcept
{
    if (m_last != nullptr && m_last->arena->Holds(node))
        return m_last;
    // Arenas start at multiples of LargestArena, so the remainder is the distance from the start.
    // Were that 0x100000, node 0x540018 would give 0x40018 and the start 0x500000.
    const std::size_t offset = reinterpret_cast<std::uintptr_t>(node) % NodeArenas::LargestArena;
    const auto found = m_byStart.find(static_cast<const std::byte*>(node) - offset);
    if (found == m_byStart.end() || !found->second.arena->Holds(node))
        return nullptr;
    return m_last = &found->second;
}

bool ArenaIndex::GiveBack(void* node) noexcept
{
    const Entry* const entry = Find(node);
    if (entry != nullptr)
        entry->owner->GiveBack(entry->arena, node);
    return entry != nullptr;
}

// Rounds the node size up to whole pointers, at least one, so that a free node can hold its link:
// with 8-byte pointers 20 becomes 24 and 0 becomes 8.
NodeArenas::NodeArenas(std::size_t nodeSize, std::size_t arenaSize, ArenaIndex& index) noexcept
    : m_nodeSize(std::max<std::size_t>(1, (nodeSize + sizeof(void*) - 1) / sizeof(void*)) * sizeof(void*)),
      m_arenaSize(arenaSize),
      m_index(index)
{
}

void* NodeArenas::Take()
{
    if (m_withRoom.empty())
        AddArena();
    vxMemoryPoolArena& arena = m_withRoom.front();
    void* const node = arena.Take();
    // Full arenas leave this list, so its front can serve the next call.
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
        // In a list of its own first: if the index can't take the arena, it is freed again and
        // nothing has changed. The splice can't fail.
        Arenas added;
        added.emplace_back(size, m_nodeSize);
        m_index.Add(added.begin(), *this);
        m_withRoom.splice(m_withRoom.begin(), added);
        m_totalSize += size;
    }
    catch (const std::exception&)
    {
        throw vxException(0, u"Failed to allocate memory");
    }
}

void NodeArenas::GiveBack(Arenas::iterator arena, void* node) noexcept
{
    // Must come before the node is returned, as IsFull tells in which list the arena still is.
    if (arena != m_withRoom.begin())
        m_withRoom.splice(m_withRoom.begin(), arena->IsFull() ? m_full : m_withRoom, arena);
    arena->GiveBack(node);
    if (arena->IsEmpty() && GetArenaCount() > 1)
    {
        // Size and start are read from the arena, so it is erased last.
        m_totalSize -= arena->GetSize();
        m_index.Remove(*arena);
        m_withRoom.erase(arena);
    }
}

void NodeArenas::Clear() noexcept
{
    for (Arenas* const arenas : {&m_withRoom, &m_full})
    {
        for (const vxMemoryPoolArena& arena : *arenas)
            m_index.Remove(arena);
        arenas->clear();
    }
    m_totalSize = 0;
}

} // namespace misc
