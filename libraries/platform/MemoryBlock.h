#pragma once

#include <cstddef>

namespace platform
{

/// Memory straight from the system, not the general heap. Pages that nobody touches cost nothing. What it holds at
/// first is anything.
///
/// The memory goes back with this object: at once or, where the block is as large as its alignment, whenever the system
/// needs it. Until then the next block of that size gets it, which saves most of what fresh memory costs.
class MemoryBlock
{
public:
    /// Blocks start at multiples of this size.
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
