#pragma once

#include <algorithm>
#include <atomic>
#include <exception>
#include <mutex>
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

}
