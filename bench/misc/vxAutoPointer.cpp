#include <misc/core/vxAutoPointer.h>

#include <benchmark/benchmark.h>

#include <memory>

namespace
{

struct Point
{
    double x = 0;
    double y = 0;
    double z = 0;
};

void CopyAndDrop(benchmark::State& state, auto pointer)
{
    for (auto _ : state)
    {
        auto copy = pointer;
        benchmark::DoNotOptimize(copy);
    }
}

void MakeAndDelete(benchmark::State& state, auto make)
{
    for (auto _ : state)
    {
        auto pointer = make();
        benchmark::DoNotOptimize(pointer);
    }
}

// In two threads, as all programs with this component have: in a single one the standard pointer would count without
// atomic operations.
BENCHMARK_CAPTURE(CopyAndDrop, vxAutoPointer, misc::MakeAutoPointer<Point>())->Threads(2);
BENCHMARK_CAPTURE(CopyAndDrop, shared_ptr, std::make_shared<Point>())->Threads(2);
BENCHMARK_CAPTURE(MakeAndDelete, vxAutoPointer, [] { return misc::MakeAutoPointer<Point>(); })->Threads(2);
BENCHMARK_CAPTURE(MakeAndDelete, shared_ptr, [] { return std::make_shared<Point>(); })->Threads(2);

} // namespace
