#include <engines/verifier/core/BlockPool.h>

namespace verifier
{

bool PackedBlock::Pack(const Block& block) noexcept
{
    std::size_t count = 0;
    std::size_t place = 0; // neighbours mostly have the same cause
    for (std::size_t i = 0; i < Block::VertexCount; ++i)
    {
        const std::uint32_t cause = block.causes[i];
        if (count == 0 || causes[place] != cause)
        {
            place = 0;
            while (place < count && causes[place] != cause)
                ++place;
            if (place == MostCauses)
                return false;
            if (place == count)
                causes[count++] = cause;
        }
        places[i] = static_cast<std::uint8_t>(place);
    }
    depths = block.depths;
    return true;
}

void PackedBlock::Unpack(Block& block) const noexcept
{
    block.depths = depths;
    for (std::size_t i = 0; i < Block::VertexCount; ++i)
        block.causes[i] = causes[places[i]];
}

template <class T>
typename SlabPool<T>::Slab& SlabPool<T>::Take()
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

template <class T>
void SlabPool<T>::GiveBack(Slab& slab) noexcept
{
    const std::scoped_lock lock(m_mutex);
    m_free.push_back(&slab);
}

template <class T>
std::size_t SlabPool<T>::GetSize() const
{
    const std::scoped_lock lock(m_mutex);
    return m_memory.size() * platform::MemoryBlock::Alignment;
}

template <class T>
BlockStore<T>::~BlockStore()
{
    for (auto* const slab : m_slabs)
        m_pool.GiveBack(*slab);
}

template <class T>
std::uint32_t BlockStore<T>::Add()
{
    if (m_free.empty())
    {
        const auto first = static_cast<std::uint32_t>(m_slabs.size()) * SlabSize;
        m_slabs.push_back(&m_pool.Take());
        for (std::uint32_t i = SlabSize; i > 0; --i)
            m_free.push_back(first + i - 1);
    }
    const std::uint32_t number = m_free.back();
    m_free.pop_back();
    return number;
}

template class SlabPool<PackedBlock>;
template class SlabPool<Block>;
template class BlockStore<PackedBlock>;
template class BlockStore<Block>;

}
