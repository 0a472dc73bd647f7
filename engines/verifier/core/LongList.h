#pragma once

#include <engines/verifier/core/parallel.h>

#include <memory>
#include <ranges>

namespace verifier
{

/// A long list that grows at its end. What is in it never moves: to copy millions of elements, and to get the memory
/// for it, would hold up whoever waits.
template <class T>
class LongList
{
public:
    LongList() = default;
    explicit LongList(std::span<const T> elements) { Append(elements); }

    [[nodiscard]] std::size_t size() const noexcept { return m_count; }
    [[nodiscard]] const T& operator[](std::size_t i) const noexcept
    {
        return m_blocks[i / BlockSize].get()[i % BlockSize];
    }
    [[nodiscard]] T& operator[](std::size_t i) noexcept { return m_blocks[i / BlockSize].get()[i % BlockSize]; }

    /// All elements, as a range.
    [[nodiscard]] auto GetAll() const noexcept
    {
        return std::views::transform(std::views::iota(std::size_t{0}, m_count),
                                     [this](std::size_t i) -> const T& { return (*this)[i]; });
    }

    [[nodiscard]] std::vector<T> Copy() const
    {
        std::vector<T> copy;
        copy.reserve(m_count);
        std::ranges::copy(GetAll(), std::back_inserter(copy));
        return copy;
    }

    /// Makes room for so many more elements.
    /// @param threadCount how many threads may prepare it at a time
    void MakeRoom(std::size_t count, unsigned threadCount = 1)
    {
        while (m_blocks.size() * BlockSize < m_count + count)
        {
            Block block(std::allocator<T>().allocate(BlockSize));
            if (!m_blocks.empty()) // else it may stay nearly empty
            {
                platform::PreferLargePages(block.get(), BlockSize * sizeof(T));
                TouchInParallel(std::as_writable_bytes(std::span(block.get(), BlockSize)), threadCount);
            }
            m_blocks.push_back(std::move(block));
        }
    }

    template <std::ranges::sized_range Range>
    void Append(const Range& elements)
    {
        MakeRoom(std::ranges::size(elements));
        for (const T& element : elements)
            std::construct_at(&(*this)[m_count++], element);
    }

    void push_back(const T& element) { Append(std::span(&element, 1)); }

    void clear() noexcept { *this = {}; }

private:
    static_assert(std::is_trivially_copyable_v<T> && std::is_trivially_destructible_v<T>);

    static constexpr std::size_t BlockSize = std::size_t{1} << 16;

    struct Deallocate
    {
        void operator()(T* memory) const noexcept { std::allocator<T>().deallocate(memory, BlockSize); }
    };
    using Block = std::unique_ptr<T, Deallocate>;

    std::vector<Block> m_blocks; ///< all of the same size
    std::size_t m_count = 0;
};

}
