#include "Fcl.h"
#include "Scene.h"

#include <engines/collision/core/Body.h>

#include <benchmark/benchmark.h>

/// Preparing what is loaded, beside FCL: a part with 2 million triangles.
namespace
{

scene::Mesh MakePart()
{
    return scene::Revolve(scene::Along({{0, 0}, {90, 0}, {90, 80}, {60, 80}, {30, 50}, {0, 50}}), {}, 1001, 1000);
}

void OneBody(benchmark::State& state)
{
    const scene::Mesh mesh = MakePart();
    for (auto _ : state)
        benchmark::DoNotOptimize(collision::Body(mesh));
}
BENCHMARK(OneBody)->Unit(benchmark::kMillisecond)->UseRealTime();

void FclModelOfOne(benchmark::State& state)
{
    const scene::Mesh mesh = MakePart();
    for (auto _ : state)
        benchmark::DoNotOptimize(MakeFclModel(mesh));
}
BENCHMARK(FclModelOfOne)->Unit(benchmark::kMillisecond)->UseRealTime();

} // namespace
