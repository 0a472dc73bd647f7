#pragma once

#include <algorithm>
#include <cstddef>
#include <vector>

namespace platform
{

/// For memory that is about to be filled: one large page costs a fraction of what hundreds of small ones do, both to
/// get and to find one's way in. Where there is none, the small ones serve.
void PreferLargePages(void* start, std::size_t size) noexcept;

/// Suits a vector that will hold many megabytes.
template <class T>
void ReserveInLargePages(std::vector<T>& elements, std::size_t count)
{
    elements.reserve(count);
    PreferLargePages(elements.data(), elements.capacity() * sizeof(T));
}

/// For one that grows, by so many now. Its capacity grows by more than usual: room that nobody has written to takes no
/// memory, but whatever moves takes some twice, and time.
template <class T>
void MakeRoomInLargePages(std::vector<T>& elements, std::size_t count)
{
    if (elements.capacity() - elements.size() < count)
        ReserveInLargePages(elements, std::max(4 * elements.capacity(), elements.size() + count));
}

} // namespace platform
