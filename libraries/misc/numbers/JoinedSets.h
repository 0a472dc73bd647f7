#pragma once

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <numeric>
#include <vector>

namespace misc
{

/// Groups of numbers that are joined two at a time.
class JoinedSets
{
public:
    explicit JoinedSets(std::size_t count) : m_parents(count)
    {
        std::iota(m_parents.begin(), m_parents.end(), std::uint32_t{0});
    }

    /// The least number of the group.
    [[nodiscard]] std::uint32_t Find(std::uint32_t member) noexcept
    {
        while (m_parents[member] != member)
            member = m_parents[member] = m_parents[m_parents[member]];
        return member;
    }
    void Join(std::uint32_t a, std::uint32_t b) noexcept
    {
        a = Find(a);
        b = Find(b);
        m_parents[std::max(a, b)] = std::min(a, b);
    }

private:
    std::vector<std::uint32_t> m_parents;
};

} // namespace misc
