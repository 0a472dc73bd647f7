#pragma once

#include <platform/helperthreads.h>
#include <platform/largepages.h>

#include <algorithm>
#include <atomic>
#include <cstring>
#include <exception>
#include <mutex>
#include <span>
#include <vector>

namespace verifier
{

/// Calls the function for each number below the count, on several threads at a time, this one included.
/// @param makeWorker gives each thread a function of its own, which may keep what it needs from call to call
/// @throws what the first call that failed has raised, when all threads have stopped
template <class MakeWorker>
void ForEachInParallel(std::size_t count, unsigned threadCount, const MakeWorker& makeWorker)
{
    std::atomic<std::size_t> next = 0;
    std::exception_ptr failure;
    std::mutex mutex;
    const auto work = [&]
    {
        if (next >= count)
            return;
        try
        {
            auto worker = makeWorker();
            for (std::size_t i = next++; i < count; i = next++)
                worker(i);
        }
        catch (...)
        {
            next = count;
            const std::scoped_lock lock(mutex);
            if (!failure)
                failure = std::current_exception();
        }
    };

    platform::DoWithHelpers(work, std::clamp<std::size_t>(count, 1, std::max(threadCount, 1U)) - 1);
    if (failure)
        std::rethrow_exception(failure);
}

/// Prepares room for values. Memory that nobody has used takes long to write to for the first time, so all threads do
/// that.
inline void TouchInParallel(std::span<std::byte> room, unsigned threadCount)
{
    constexpr std::size_t atATime = std::size_t{1} << 21;
    volatile std::byte* const start = room.data();
    const auto touch = [&](std::size_t i)
    {
        constexpr std::size_t page = 4096;
        for (std::size_t place = i * atATime; place < std::min((i + 1) * atATime, room.size()); place += page)
            start[place] = std::byte{0};
    };
    ForEachInParallel((room.size() + atATime - 1) / atATime, threadCount, [&] { return touch; });
}

/// Adds so many values to a list that has room for them.
template <class T>
void GrowInParallel(std::vector<T>& all, std::size_t count, unsigned threadCount)
{
    static_assert(std::is_trivially_copyable_v<T>);
    TouchInParallel({reinterpret_cast<std::byte*>(all.data() + all.size()), count * sizeof(T)}, threadCount);
    all.resize(all.size() + count);
}

/// A list of so many values.
template <class T>
[[nodiscard]] std::vector<T> MakeInParallel(std::size_t count, unsigned threadCount)
{
    std::vector<T> all;
    platform::ReserveInLargePages(all, count);
    GrowInParallel(all, count, threadCount);
    return all;
}

/// One list of all values, in the order of the parts.
template <class T>
[[nodiscard]] std::vector<T> JoinInParallel(std::span<const std::span<const T>> parts, unsigned threadCount)
{
    std::vector<std::size_t> starts;
    std::size_t count = 0;
    for (const std::span<const T> part : parts)
    {
        starts.push_back(count);
        count += part.size();
    }
    std::vector<T> all = MakeInParallel<T>(count, threadCount);
    const auto copy = [&](std::size_t i)
    { std::ranges::copy(parts[i], all.begin() + static_cast<std::ptrdiff_t>(starts[i])); };
    ForEachInParallel(parts.size(), threadCount, [&] { return copy; });
    return all;
}

}
