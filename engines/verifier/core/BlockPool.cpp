#include <engines/verifier/core/BlockPool.h>

namespace verifier
{

BlockPool::Slab& BlockPool::Take()
{
    const std::scoped_lock lock(m_mutex);
    if (m_free.empty())
    {
        constexpr std::size_t count = platform::MemoryBlock::Alignment / sizeof(Slab);
        m_free.reserve((m_memory.size() + 1) * count);
        auto* const slabs = reinterpret_cast<Slab*>(m_memory.emplace_back(count * sizeof(Slab)).GetStart());
        for (std::size_t i = count; i > 0; --i)
            m_free.push_back(slabs + i - 1);
    }
    Slab& slab = *m_free.back();
    m_free.pop_back();
    return slab;
}

void BlockPool::GiveBack(Slab& slab) noexcept
{
    const std::scoped_lock lock(m_mutex);
    m_free.push_back(&slab);
}

}
