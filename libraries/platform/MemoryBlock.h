#pragma once

#include <cstddef>

namespace platform
{

/// Memory straight from the system, not the general heap, and back to it with this object. It is zero at first.
///
/// Pages that nobody touches cost nothing; a block as large as its alignment may be one page.
class MemoryBlock
{
public:
    /// Blocks start at multiples of this size.
    static constexpr std::size_t Alignment = std::size_t{1} << 21;

    /// @throws std::bad_alloc when the system has no more memory to give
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
