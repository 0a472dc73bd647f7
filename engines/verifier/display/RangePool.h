#pragma once

#include <cstddef>
#include <map>

namespace verifier
{

/// Numbers from 0 on, of which parts are taken and given back.
class RangePool
{
public:
    struct Range
    {
        std::size_t first = 0;
        std::size_t count = 0;
    };

    /// The lowest free ones.
    [[nodiscard]] Range Take(std::size_t count);
    void Give(const Range& range);

    /// The end lies behind the last one that is taken.
    [[nodiscard]] std::size_t GetEnd() const noexcept { return m_end; }

private:
    std::map<std::size_t, std::size_t> m_free; ///< counts by first numbers; no two of them touch, nor the end
    std::size_t m_end = 0;
};

}
