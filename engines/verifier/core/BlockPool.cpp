/*
 * Keeps the blocks of tiles in the smallest form that holds them. BlockStores::Add tries one store
 * after the other and returns a place, which carries both the kind and the number within the store
 * of that kind; the other methods take it apart again. Stores get their memory in slabs from pools
 * that tiles share, so only the pools lock.
 */
#include <engines/verifier/core/BlockPool.h>

namespace verifier
{

namespace
{

/// Calls back with the store of a kind.
template <std::uint32_t Kind = 0>
decltype(auto) VisitStore(auto& stores, std::uint32_t kind, const auto& visit)
{
    // The last store is taken without a look at the number, which ends the recursion.
    if constexpr (Kind + 1 < std::tuple_size_v<BlockPool>)
        if (kind != Kind)
            return VisitStore<Kind + 1>(stores, kind, visit);
    return visit(std::get<Kind>(stores));
}

} // namespace

template <class T>
typename SlabPool<T>::Slab& SlabPool<T>::Take()
{
    const std::scoped_lock lock(m_mutex);
    if (m_free.empty())
    {
        constexpr std::size_t count = platform::MemoryBlock::Alignment / sizeof(Slab);
        // Room for all slabs is made here, before the memory is taken, so GiveBack, which must not
        // throw, doesn't have to allocate.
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
BlockStore<T>::BlockStore(const BlockStore& other) : BlockStore(other.m_pool)
{
    m_free = other.m_free;
    // With room made beforehand, no slab gets lost between pool and list. If a later Take throws,
    // the destructor still gives back the others, as the delegated constructor has finished.
    m_slabs.reserve(other.m_slabs.size());
    for (const auto* const slab : other.m_slabs)
    {
        m_slabs.push_back(&m_pool.Take());
        *m_slabs.back() = *slab;
    }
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
        // With 2 slabs so far, first is 8 and 11, 10, 9, 8 go in, so 8 comes out first.
        for (std::uint32_t i = SlabSize; i > 0; --i)
            m_free.push_back(first + i - 1);
    }
    const std::uint32_t number = m_free.back();
    m_free.pop_back();
    return number;
}

std::uint32_t BlockStores::Add(const Block& block, float band)
{
    const BlockContent content(block, band);
    std::uint32_t place = 0;
    const auto addTo = [&]<class T>(BlockStore<T>& store)
    {
        if (!T::Holds(content))
            return false;
        const std::uint32_t number = store.Add();
        store.Get(number).Pack(block, content);
        // Number 3 of kind 2 gives 2 + 3 * 5 = 17; 17 % 5 and 17 / 5 lead back to both.
        place += number * KindCount;
        return true;
    };
    while (!VisitStore(m_stores, place, addTo)) // the last one takes any
        ++place;
    return place;
}

void BlockStores::Remove(std::uint32_t place)
{
    VisitStore(m_stores, place % KindCount, [&](auto& store) { store.Remove(place / KindCount); });
}

void BlockStores::Read(std::uint32_t place, float band, Block& copy) const noexcept
{
    VisitStore(
        m_stores, place % KindCount, [&](const auto& store) { store.Get(place / KindCount).Unpack(band, copy); });
}

std::uint64_t BlockStores::GetMaterial(std::uint32_t place) const noexcept
{
    return VisitStore(
        m_stores, place % KindCount, [&](const auto& store) { return store.Get(place / KindCount).GetMaterial(); });
}

// The methods are defined in this source file, so a new kind needs a line for its pool and one for
// its store.
template class SlabPool<SmallBlock>;
template class SlabPool<MediumBlock>;
template class SlabPool<LargeBlock>;
template class SlabPool<FullBlock>;
template class SlabPool<WholeBlock>;
template class BlockStore<SmallBlock>;
template class BlockStore<MediumBlock>;
template class BlockStore<LargeBlock>;
template class BlockStore<FullBlock>;
template class BlockStore<WholeBlock>;

}
