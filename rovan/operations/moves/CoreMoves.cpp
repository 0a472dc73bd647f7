/*
 * Keeps moves in blocks of 16 from a memory pool, so growth adds a block and leaves stored moves
 * in place. The first push_back picks the pool; later blocks come from it too, and clear gives
 * them back to it.
 */
#include <rovan/operations/moves/CoreMoves.h>

#include <misc/core/vxException.h>
#include <misc/memory/vxMemoryPoolRegistry.h>

#include <algorithm>
#include <memory>
#include <utility>

namespace opCollection
{

CoreMoves::CoreMoves(const CoreMoves& other) : CoreMoves()
{
    for (const vxRovanCoreMove& move : other)
        push_back(move);
}

vxRovanCoreMove& CoreMoves::push_back(vxRovanCoreMove&& move)
{
    constexpr std::size_t blockBytes = BlockSize * sizeof(vxRovanCoreMove);
    if (m_pool.IsNull())
        m_pool = vxMemoryPoolRegistry::ForOperations().GetPoolForSize(blockBytes);
    // The entry comes before its memory: should Alloc throw, the null entry stays and the next
    // call fills it.
    if (m_count == m_blocks.size() * BlockSize)
        m_blocks.push_back(nullptr);
    if (m_blocks.back() == nullptr)
        m_blocks.back() = static_cast<vxRovanCoreMove*>(m_pool->Alloc(blockBytes));
    return *std::construct_at(&(*this)[m_count++], std::move(move));
}

void CoreMoves::clear() noexcept
{
    for (vxRovanCoreMove* const block : m_blocks)
    {
        // Only the last block can be partly filled: 20 moves give 16, then 4, which leaves m_count
        // at 0.
        const std::size_t used = std::min(BlockSize, m_count);
        std::destroy_n(block, used);
        m_pool->Free(block);
        m_count -= used;
    }
    m_blocks.clear();
}

void CoreMoves::Swap(CoreMoves& other) noexcept
{
    std::swap(m_pool, other.m_pool);
    std::swap(m_blocks, other.m_blocks);
    std::swap(m_count, other.m_count);
}

void CoreMoves::Position::ThrowOutOfScope()
{
    throw misc::vxException(0, u"vxMemoryPoolList::const_iterator will run out of scope (operator ++)");
}

} // namespace opCollection
