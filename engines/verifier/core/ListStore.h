#pragma once

#include <platform/MemoryBlock.h>

#include <deque>
#include <map>
#include <memory>
#include <mutex>
#include <span>
#include <vector>

namespace verifier
{

/// Memory for thousands of lists that all threads make, in large pages: the heaps of threads grow by a small page at a
/// time, which costs more than filling it. Any number of threads may take and give back.
class ListStore
{
public:
    /// Gives the memory back.
    struct Release
    {
        ListStore* store = nullptr;
        std::size_t size = 0;

        void operator()(std::byte* memory) const noexcept { store->GiveBack(memory, size); }
    };

    /// Must not outlive the store.
    using Memory = std::unique_ptr<std::byte, Release>;

    /// @returns room for so many bytes, whose content is anything; for none, nothing
    [[nodiscard]] Memory Take(std::size_t size);

    /// As much as lists of these sizes need one after the other, as Place puts them.
    [[nodiscard]] static constexpr std::size_t GetRoom(std::size_t bytes) noexcept { return (bytes + 7) / 8 * 8; }

    /// Copies the list to the start of the room, and moves that behind it.
    template <class T>
    [[nodiscard]] static std::span<const T> Place(const std::vector<T>& list, std::byte*& room) noexcept
    {
        static_assert(std::is_trivially_copyable_v<T> && alignof(T) <= 8);
        T* const first = reinterpret_cast<T*>(room);
        std::uninitialized_copy(list.begin(), list.end(), first);
        room += GetRoom(list.size() * sizeof(T));
        return {first, list.size()};
    }

private:
    void GiveBack(std::byte* memory, std::size_t size) noexcept;

    std::mutex m_mutex;
    std::deque<platform::MemoryBlock> m_blocks;
    std::span<std::byte> m_rest;                           ///< of the last one
    std::map<std::size_t, std::vector<std::byte*>> m_free; ///< by size, with room for all that there are
    std::map<std::size_t, std::size_t> m_counts;           ///< how many of each size there are
};

}
