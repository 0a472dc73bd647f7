#include <cadcam/curves/vx2dArc.h>
#include <cadcam/mesh/ParallelRays.h>
#include <cadcam/solidmeshes/revolvedmesh.h>

#include <benchmark/benchmark.h>

/// Ten thousand upright lines through a million triangles: how the top of a workpiece is sampled. Beside it, what one
/// line costs that has to look at all triangles, and the least it can take: to read their points once.

namespace
{

constexpr int RaysEachWay = 100;

const cadcam::vxTMesh<float>& GetMesh()
{
    static const auto mesh = cadcam::CreateRevolvedMesh<float>(
        cadcam::vx2dArc<double>({0, 0}, 100, 270, 180), 6.4e-5, measures::vxMeasurable::Units::Metric);
    return mesh;
}

cadcam::vxTPoint3d<float> GetOrigin(int ray)
{
    return {2 * static_cast<float>(ray % RaysEachWay) - 99.5F, 2 * static_cast<float>(ray / RaysEachWay) - 99.5F, 101};
}

void SendParallelRays(benchmark::State& state)
{
    std::size_t hits = 0;
    for (auto _ : state)
    {
        const cadcam::ParallelRays rays(GetMesh(), {0, 0, -1});
        for (int ray = 0; ray < RaysEachWay * RaysEachWay; ++ray)
            hits += rays.CalculateIntersections(GetOrigin(ray)).size();
    }
    state.counters["triangles"] = static_cast<double>(GetMesh().GetNumberOfTriangles());
    state.counters["hits"] = benchmark::Counter(static_cast<double>(hits), benchmark::Counter::kAvgIterations);
}

void SendOneRay(benchmark::State& state)
{
    for (auto _ : state)
        benchmark::DoNotOptimize(cadcam::CalculateRayMeshIntersections(GetOrigin(5050), {0, 0, -1}, GetMesh()));
}

void ReadPoints(benchmark::State& state)
{
    for (auto _ : state)
    {
        float highest = -1e6F;
        for (const auto& triangle : GetMesh().GetTriangles())
            highest = std::max(highest, GetMesh().GetPoints()[triangle.points[0]].z);
        benchmark::DoNotOptimize(highest);
    }
}

BENCHMARK(SendParallelRays)->Unit(benchmark::kMillisecond);
BENCHMARK(SendOneRay)->Unit(benchmark::kMillisecond);
BENCHMARK(ReadPoints)->Unit(benchmark::kMillisecond);

} // namespace
