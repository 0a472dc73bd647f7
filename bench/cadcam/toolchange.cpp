// What a tool change costs: the meshes of the whole tool and of each part, for the picture and the collision check.

#include <cadcam/toolmeshes/vxToolMeshCreator.h>
#include <cadcam/tools/revolved/vxEndMill.h>
#include <cadcam/tools/revolved/vxSpherMill.h>

#include <benchmark/benchmark.h>

namespace
{

using namespace cadcam;

template <class Mill>
void MeshTool(benchmark::State& state)
{
    const Mill mill;
    std::size_t triangles = 0;
    for (auto _ : state)
    {
        const vxToolMeshCreator creator(mill, {.chordTolerance = 0.01});
        triangles = 0;
        for (const ToolParts::Mask parts :
             {ToolParts::All, ToolParts::Holder, ToolParts::Arbor, ToolParts::NonCuttingPart, ToolParts::CuttingPart})
            triangles += creator.GetMesh(parts).GetNumberOfTriangles();
    }
    state.counters["triangles"] = static_cast<double>(triangles);
}

BENCHMARK(MeshTool<vxEndMill>)->Unit(benchmark::kMicrosecond);
BENCHMARK(MeshTool<vxSpherMill>)->Unit(benchmark::kMicrosecond);

} // namespace
