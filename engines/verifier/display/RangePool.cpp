#include <engines/verifier/display/RangePool.h>

#include <algorithm>

namespace verifier
{

RangePool::Range RangePool::Take(std::size_t count)
{
    const auto found = std::ranges::find_if(m_free, [&](const auto& free) { return free.second >= count; });
    if (count == 0 || found == m_free.end())
    {
        const Range range = {m_end, count};
        m_end += count;
        return range;
    }
    const auto [first, available] = *found;
    m_free.erase(found);
    if (available > count)
        m_free.emplace(first + count, available - count);
    return {first, count};
}

void RangePool::Give(const Range& range)
{
    if (range.count == 0)
        return;
    auto [first, count] = range;
    const auto next = m_free.lower_bound(first);
    if (next != m_free.end() && next->first == first + count)
    {
        count += next->second;
        m_free.erase(next);
    }
    if (const auto after = m_free.lower_bound(first); after != m_free.begin())
        if (const auto before = std::prev(after); before->first + before->second == first)
        {
            first = before->first;
            count += before->second;
            m_free.erase(before);
        }
    if (first + count == m_end)
        m_end = first;
    else
        m_free.emplace(first, count);
}

}
