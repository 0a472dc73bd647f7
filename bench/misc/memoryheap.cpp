/*
 * Allocates a million blocks of 24 bytes, writes to each and frees them in the same order, with
 * malloc and with vxMemoryHeap. Both go through AllocateAndFree, which gets the two operations as
 * lambdas that can be inlined.
 */
#include <misc/memory/vxMemoryHeap.h>

#include <benchmark/benchmark.h>

#include <cstddef>
#include <cstdlib>
#include <vector>

/// The value arrays of a million moves with six axes, allocated and freed, beside malloc.

namespace
{

constexpr std::size_t ArrayCount = 1'000'000;
// Six floats of 4 bytes make 24.
constexpr std::size_t ArraySize = 6 * sizeof(float);

template <class Allocate, class Free>
void AllocateAndFree(benchmark::State& state, Allocate allocate, Free free)
{
    std::vector<void*> arrays(ArrayCount);
    for (auto _ : state)
    {
        for (void*& array : arrays)
        {
            array = allocate();
            *static_cast<float*>(array) = 1;
        }
        for (void* array : arrays)
            free(array);
    }
}

void Malloc(benchmark::State& state)
{
    AllocateAndFree(state, [] { return std::malloc(ArraySize); }, [](void* array) { std::free(array); });
}

void MemoryHeap(benchmark::State& state)
{
    // Local to the function, so with four threads each has a heap of its own, while malloc serves
    // all four.
    misc::vxMemoryHeap heap(0x20000);
    AllocateAndFree(state, [&] { return heap.Allocate(ArraySize); }, [&](void* array) { heap.Free(array); });
}

BENCHMARK(Malloc)->Threads(1)->Threads(4)->UseRealTime()->Unit(benchmark::kMillisecond);
BENCHMARK(MemoryHeap)->Threads(1)->Threads(4)->UseRealTime()->Unit(benchmark::kMillisecond);

} // namespace
