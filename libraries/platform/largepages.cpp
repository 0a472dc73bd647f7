/*
 * Passes the whole pages within a range on to the system as a mere hint, whose failure is ignored.
 */
#include <platform/largepages.h>

#include <cstdint>
#include <sys/mman.h>

namespace platform
{

void PreferLargePages(void* start, std::size_t size) noexcept
{
    constexpr std::size_t Page = 4096;
    constexpr std::size_t LargePage = std::size_t{1} << 21;
    if (size < LargePage)
        return;
    // A start 16 bytes into a page gives 4080.
    const std::size_t before = -reinterpret_cast<std::uintptr_t>(start) % Page; // the system wants whole pages
    madvise(static_cast<std::byte*>(start) + before, (size - before) / Page * Page, MADV_HUGEPAGE);
}

} // namespace platform
