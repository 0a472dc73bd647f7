/*
 * Times how long it takes to turn meshes into collision bodies or into an FCL model. The
 * benchmarks make their meshes before the loop, so the clock covers only the conversion and the
 * release of its result. OneBody without holes and FclModelOfOne start from the same mesh and can
 * be compared directly, and so can Machine and MachinePartByPart.
 */
#include "Fcl.h"
#include "Scene.h"

#include <engines/collision/core/sharedbody.h>

#include <benchmark/benchmark.h>

/// Preparing what is loaded, beside FCL: one part with 2 million triangles, whole and with holes, machines with 20
/// parts that have as many together, and with 4 that have 8 million and holes.
namespace
{

scene::Mesh MakePart()
{
    return scene::Revolve(scene::Along({{0, 0}, {90, 0}, {90, 80}, {60, 80}, {30, 50}, {0, 50}}), {}, 1001, 1000);
}

/// Lets single triangles go, all over the part.
scene::Mesh MakePartWithHoles(std::size_t holes)
{
    scene::Mesh mesh = MakePart();
    auto& triangles = mesh.EditTriangles();
    // Goes from the back to the front, so that an erase never shifts the triangles at places still
    // to come. The index is taken from the current size and stays below it: of 12 triangles with 2
    // holes, number 12 * 2 / 3 = 8 goes first, then 11 * 1 / 3 = 3. With 0 holes the part stays
    // whole.
    for (std::size_t hole = holes; hole > 0; --hole)
        triangles.erase(triangles.begin() + static_cast<std::ptrdiff_t>(triangles.size() * hole / (holes + 1)));
    return mesh;
}

void OneBody(benchmark::State& state)
{
    const scene::Mesh mesh = MakePartWithHoles(static_cast<std::size_t>(state.range()));
    for (auto _ : state)
        benchmark::DoNotOptimize(collision::Body(mesh));
}
BENCHMARK(OneBody)->ArgName("holes")->Arg(0)->Arg(5)->Unit(benchmark::kMillisecond)->UseRealTime();

void LargeMachineWithHoles(benchmark::State& state)
{
    std::vector<scene::Mesh> parts;
    // From 5 to 8 holes, so no two of the four parts have the same number of triangles.
    for (std::size_t holes = 5; holes < 9; ++holes)
        parts.push_back(MakePartWithHoles(holes));
    for (auto _ : state)
        benchmark::DoNotOptimize(collision::GetSharedBodies(parts));
}
BENCHMARK(LargeMachineWithHoles)->Unit(benchmark::kMillisecond)->UseRealTime();

std::vector<scene::Mesh> MakeMachine()
{
    std::vector<scene::Mesh> parts;
    for (int i = 0; i < 20; ++i)
        parts.push_back(scene::Revolve(scene::Along({{0, 0}, {90, 0}, {90, 80}, {0, 80}}), {}, 251, 200));
    return parts;
}

void Machine(benchmark::State& state)
{
    const std::vector<scene::Mesh> parts = MakeMachine();
    for (auto _ : state)
        benchmark::DoNotOptimize(collision::GetSharedBodies(parts));
}
BENCHMARK(Machine)->Unit(benchmark::kMillisecond)->UseRealTime();

void MachinePartByPart(benchmark::State& state)
{
    const std::vector<scene::Mesh> parts = MakeMachine();
    for (auto _ : state)
        for (const scene::Mesh& part : parts)
            benchmark::DoNotOptimize(collision::GetSharedBody(part));
}
BENCHMARK(MachinePartByPart)->Unit(benchmark::kMillisecond)->UseRealTime();

void FclModelOfOne(benchmark::State& state)
{
    const scene::Mesh mesh = MakePart();
    for (auto _ : state)
        benchmark::DoNotOptimize(MakeFclModel(mesh));
}
BENCHMARK(FclModelOfOne)->Unit(benchmark::kMillisecond)->UseRealTime();

} // namespace
