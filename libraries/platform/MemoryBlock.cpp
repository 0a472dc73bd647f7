/*
 * Maps whole pages straight from the system, starting at a multiple of Alignment. A large block is
 * first mapped at its plain size, which may happen to fit; otherwise MapAligned maps Alignment
 * bytes more and cuts off what is too much at both ends.
 */
#include <platform/MemoryBlock.h>

#include <platform/largepages.h>

#include <cstdint>
#include <new>
#include <sys/mman.h>

namespace platform
{
namespace
{

constexpr std::size_t Page = 4096;

std::byte* Map(std::size_t size)
{
    void* const start = mmap(nullptr, size, PROT_READ | PROT_WRITE, MAP_PRIVATE | MAP_ANONYMOUS, -1, 0);
    if (start == MAP_FAILED)
        throw std::bad_alloc();
    return static_cast<std::byte*>(start);
}

void Unmap(std::byte* start, std::size_t size) noexcept
{
    if (size == 0 || munmap(start, size) == 0)
        return;
    // A process may only have so many separate mappings. At least the pages go back then.
    madvise(start, size, MADV_DONTNEED);
}

std::size_t DistanceToAlignment(const std::byte* address) noexcept
{
    // Unsigned negation gives the way up to the next multiple: 2093056 for an address 4096 above
    // one, 0 for a multiple itself.
    return -reinterpret_cast<std::uintptr_t>(address) % MemoryBlock::Alignment;
}

std::byte* MapAligned(std::size_t size)
{
    if (size >= MemoryBlock::Alignment)
    {
        std::byte* const start = Map(size);
        if (DistanceToAlignment(start) == 0) // as a rule, from the second on
            return start;
        Unmap(start, size);
    }
    std::byte* const room = Map(size + MemoryBlock::Alignment);
    const std::size_t before = DistanceToAlignment(room);
    Unmap(room, before);
    Unmap(room + before + size, MemoryBlock::Alignment - before);
    return room + before;
}

} // namespace

// Rounds up, so 5000 bytes become 8192. m_size must stay declared before m_start, which is mapped
// with it.
MemoryBlock::MemoryBlock(std::size_t size) : m_size((size + Page - 1) / Page * Page), m_start(MapAligned(m_size))
{
    PreferLargePages(m_start, m_size);
}

MemoryBlock::~MemoryBlock()
{
    Unmap(m_start, m_size);
}

} // namespace platform
