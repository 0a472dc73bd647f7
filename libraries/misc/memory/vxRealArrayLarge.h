#pragma once

#include <algorithm>
#include <bit>
#include <cstddef>
#include <utility>
#include <vector>

namespace misc
{

/// An array for as many elements as a programme has moves. It lies in blocks, so that nobody has to find one piece of
/// memory that would hold it all.
template <class T>
class vxRealArrayLarge
{
public:
    /// @param blockSize elements in a block, or up to twice as many: a power of 2 spares each access a division
    explicit vxRealArrayLarge(std::size_t blockSize) noexcept
        : m_sizeBits(std::countr_zero(std::bit_ceil(blockSize))), m_blockSize(std::size_t(1) << m_sizeBits)
    {
    }

    [[nodiscard]] std::size_t size() const noexcept { return m_count; }
    [[nodiscard]] T& operator[](std::size_t index) noexcept
    {
        return m_blocks[index >> m_sizeBits][index & (m_blockSize - 1)];
    }
    [[nodiscard]] const T& operator[](std::size_t index) const noexcept
    {
        return m_blocks[index >> m_sizeBits][index & (m_blockSize - 1)];
    }

    /// Makes the array anew: none of the old elements stays. When memory runs out, all of them do.
    void Resize(std::size_t count)
    {
        std::vector<std::vector<T>> blocks;
        blocks.reserve(count / m_blockSize + 1);
        for (std::size_t missing = count; missing > 0; missing -= blocks.back().size())
            blocks.emplace_back(std::min(missing, m_blockSize));
        m_blocks = std::move(blocks);
        m_count = count;
    }

    void Clear() noexcept
    {
        m_blocks.clear();
        m_count = 0;
    }

private:
    int m_sizeBits;
    std::size_t m_blockSize;
    std::size_t m_count = 0;
    std::vector<std::vector<T>> m_blocks; ///< all full but the last
};

} // namespace misc
