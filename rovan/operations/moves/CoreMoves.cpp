#include <rovan/operations/moves/CoreMoves.h>

#include <misc/core/vxException.h>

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

std::size_t CoreMoves::GetBlockSize(std::size_t block) noexcept
{
    return std::size_t(1) << std::min(FirstBlockBits + block, LargestBlockBits);
}

vxRovanCoreMove& CoreMoves::push_back(vxRovanCoreMove&& move)
{
    if (StartsBlock(m_count))
    {
        m_blocks.reserve(m_blocks.size() + 1);
        m_blocks.push_back(std::allocator<vxRovanCoreMove>().allocate(GetBlockSize(m_blocks.size())));
    }
    vxRovanCoreMove& added = *std::construct_at(&(*this)[m_count], std::move(move));
    ++m_count;
    return added;
}

void CoreMoves::clear() noexcept
{
    for (std::size_t block = 0; block < m_blocks.size(); ++block)
    {
        const std::size_t size = GetBlockSize(block);
        const std::size_t used = std::min(size, m_count);
        std::destroy_n(m_blocks[block], used);
        std::allocator<vxRovanCoreMove>().deallocate(m_blocks[block], size);
        m_count -= used;
    }
    m_blocks.clear();
}

void CoreMoves::Swap(CoreMoves& other) noexcept
{
    std::swap(m_blocks, other.m_blocks);
    std::swap(m_count, other.m_count);
}

void CoreMoves::Position::ThrowOutOfScope()
{
    throw misc::vxException(0, u"vxMemoryPoolList::const_iterator will run out of scope (operator ++)");
}

} // namespace opCollection
