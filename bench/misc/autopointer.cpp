/*
 * Times two loops for each of the two pointer types: one copies a pointer and drops the copy, the
 * other makes a pointer to a new int and drops it. The argument says how many threads the process
 * has meanwhile. With 2, a second thread sleeps until the benchmark function returns and its
 * std::jthread stops and joins it.
 */
#include <misc/core/vxAutoPointer.h>

#include <benchmark/benchmark.h>

#include <condition_variable>
#include <memory>
#include <mutex>
#include <optional>
#include <stop_token>
#include <thread>

/// Copying, dropping and making shared pointers beside std::shared_ptr, which counts without atomic operations while
/// the process has a single thread. A simulation never has.

namespace
{

/// Does nothing but exist.
void Wait(const std::stop_token& stop)
{
    // The predicate is never true, so only the stop request from the destructor of std::jthread
    // ends the wait.
    std::mutex mutex;
    std::unique_lock lock(mutex);
    std::condition_variable_any().wait(lock, stop, [] { return false; });
}

// The caller has to keep the result in a variable, because dropping it ends the thread.
std::optional<std::jthread> MakeSecondThread(const benchmark::State& state)
{
    return state.range(0) == 2 ? std::optional<std::jthread>(Wait) : std::nullopt;
}

template <class Pointer>
void CopyAndDrop(benchmark::State& state)
{
    const auto secondThread = MakeSecondThread(state);
    // Holds one reference throughout, so the count goes from 1 to 2 and back and the loop never
    // frees the int.
    const Pointer pointer(new int(1));
    for (auto _ : state)
    {
        Pointer copy = pointer;
        benchmark::DoNotOptimize(copy);
    }
}

template <class Pointer>
void MakeAndDrop(benchmark::State& state)
{
    const auto secondThread = MakeSecondThread(state);
    for (auto _ : state)
    {
        Pointer pointer(new int(1));
        benchmark::DoNotOptimize(pointer);
    }
}

BENCHMARK(CopyAndDrop<std::shared_ptr<int>>)->ArgName("threads")->Arg(1)->Arg(2);
BENCHMARK(CopyAndDrop<misc::vxAutoPointer<int>>)->ArgName("threads")->Arg(1)->Arg(2);
BENCHMARK(MakeAndDrop<std::shared_ptr<int>>)->ArgName("threads")->Arg(1)->Arg(2);
BENCHMARK(MakeAndDrop<misc::vxAutoPointer<int>>)->ArgName("threads")->Arg(1)->Arg(2);

}
