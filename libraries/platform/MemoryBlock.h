#pragma once

#include <cstddef>

namespace platform
{

/// Zeroed memory straight from the system, which gets it back with this object. Pages that nobody touches cost nothing.
class MemoryBlock
{
public:
    /// Blocks start at multiples of this size. One that is as large is the best bargain: the system may give it a huge
    /// page.
    static constexpr std::size_t Alignment = std::size_t{1} << 21;

    /// @throws std::system_error when the system has no more memory to give
    explicit MemoryBlock(std::size_t size);
    MemoryBlock(const MemoryBlock&) = delete;
    MemoryBlock& operator=(const MemoryBlock&) = delete;
    ~MemoryBlock();

    [[nodiscard]] std::byte* GetStart() const noexcept { return m_start; }
    [[nodiscard]] std::size_t GetSize() const noexcept { return m_size; }

private:
    std::size_t m_size; ///< whole pages
    std::byte* m_start;
};

} // namespace platform
