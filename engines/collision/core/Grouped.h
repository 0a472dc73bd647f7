#pragma once

#include <cstdint>
#include <span>
#include <vector>

namespace collision
{

/// Items by the number of their group. Those of a group lie side by side, in the order in which they came.
template <class Item>
class Grouped
{
public:
    /// @param visit gets a function, and calls it with the group and the item for each of them. That happens twice.
    template <class Visit>
    Grouped(std::size_t groupCount, const Visit& visit) : m_starts(groupCount + 2)
    {
        visit([this](std::size_t group, const Item&) { ++m_starts[group + 2]; });
        for (std::size_t group = 2; group < m_starts.size(); ++group)
            m_starts[group] += m_starts[group - 1];
        m_items.resize(m_starts.back());
        visit([this](std::size_t group, const Item& item) { m_items[m_starts[group + 1]++] = item; });
    }

    [[nodiscard]] std::span<Item> operator[](std::size_t group) noexcept
    {
        return std::span(m_items).subspan(m_starts[group], m_starts[group + 1] - m_starts[group]);
    }

private:
    std::vector<std::uint32_t> m_starts; ///< one more than there are groups, and one while they are filled
    std::vector<Item> m_items;
};

}
