#pragma once

#include <algorithm>
#include <atomic>
#include <cstring>
#include <exception>
#include <mutex>
#include <span>
#include <thread>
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

    {
        std::vector<std::jthread> helpers;
        const std::size_t helperCount = std::min<std::size_t>(threadCount, count);
        for (std::size_t i = 1; i < helperCount; ++i)
            helpers.emplace_back(work);
        work();
    }
    if (failure)
        std::rethrow_exception(failure);
}

/// One list of all values, in the order of the parts.
template <class T>
[[nodiscard]] std::vector<T> JoinInParallel(std::span<const std::span<const T>> parts, unsigned threadCount)
{
    static_assert(std::is_trivially_copyable_v<T>);
    std::vector<std::size_t> starts;
    std::size_t count = 0;
    for (const std::span<const T> part : parts)
    {
        starts.push_back(count);
        count += part.size();
    }
    std::vector<T> all;
    all.reserve(count);
    const auto copy = [&](std::size_t i)
    {
        if (!parts[i].empty())
            std::memcpy(static_cast<void*>(all.data() + starts[i]), parts[i].data(), parts[i].size_bytes());
    };
    const auto makeWorker = [&] { return copy; };
    // Memory that nobody has used takes long to write to for the first time, so all threads do that before the list
    // makes its values.
    ForEachInParallel(parts.size(), threadCount, makeWorker);
    all.resize(count);
    ForEachInParallel(parts.size(), threadCount, makeWorker);
    return all;
}

}
