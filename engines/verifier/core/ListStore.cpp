/*
 * Serves a request with a piece of the same rounded size that was given back earlier. Only when
 * there is none is a new one cut, from the rest of the last block or, if that is too small, from a
 * new block.
 */
#include <engines/verifier/core/ListStore.h>

#include <algorithm>
#include <bit>

namespace verifier
{
namespace
{

/// So few different sizes that what is given back soon fits again, and no more than an eighth too large.
std::size_t RoundUp(std::size_t size) noexcept
{
    constexpr std::size_t least = 256;
    // For 600 the step is 1024 / 16 = 64, which gives 640.
    const std::size_t step = std::bit_ceil(std::max(size, least)) / 16;
    return (size + step - 1) / step * step;
}

} // namespace

ListStore::Memory ListStore::Take(std::size_t size)
{
    if (size == 0)
        return {};
    size = RoundUp(size);
    const std::scoped_lock lock(m_mutex);
    std::vector<std::byte*>& free = m_free[size];
    if (free.empty())
    {
        if (m_rest.size() < size)
        {
            platform::MemoryBlock& block = m_blocks.emplace_back(std::max(size, platform::MemoryBlock::Alignment));
            m_rest = {block.GetStart(), block.GetSize()};
        }
        // Room for all pieces of this size, so that GiveBack can push without allocating, which
        // could throw there.
        free.reserve(++m_counts[size]);
        free.push_back(m_rest.data());
        m_rest = m_rest.subspan(size);
    }
    std::byte* const memory = free.back();
    free.pop_back();
    return Memory(memory, {this, size});
}

void ListStore::GiveBack(std::byte* memory, std::size_t size) noexcept
{
    const std::scoped_lock lock(m_mutex);
    m_free.find(size)->second.push_back(memory);
}

}
