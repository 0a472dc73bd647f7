/*
 * Times how vxToolMeshCreator makes the full mesh of a turning tool and of a default optic diamond
 * tool. DrawHolder gives the outline both for the turning tool's holder and for the bare
 * extrusion, so those two figures can be compared. Tools and outlines are made before the timed
 * loops, while creators and meshes are made anew in each iteration.
 */
#include <cadcam/curves/vx2dPolyLine.h>
#include <cadcam/solidmeshes/prism.h>
#include <cadcam/solids/vxContourTurningSolidDefinition.h>
#include <cadcam/toolmeshes/vxToolMeshCreator.h>
#include <cadcam/tools/special/vxOpticDiamondTool.h>
#include <cadcam/tools/turning/vxContourTurningTool.h>

#include <benchmark/benchmark.h>

#include <cmath>
#include <numbers>

/// A turning tool as its maker draws it, with a holder of many short lines: from its outline to the mesh, beside
/// filling and extruding that outline alone, which can't be left out.

namespace
{

using namespace cadcam;
using Units = measures::vxMeasurable::Units;

constexpr int OutlinePoints = 2000;

vx2dPolyLine<double> DrawHolder()
{
    std::vector<vxTPoint2d<double>> points;
    for (int i = 0; i < OutlinePoints; ++i)
    {
        const double angle = 2 * std::numbers::pi * i / OutlinePoints;
        // Twenty waves between 27 and 33, with 2000 / 20 = 100 points for each wave.
        const double radius = 30 + 3 * std::sin(20 * angle);
        points.push_back({radius * std::cos(angle), 2 * radius * std::sin(angle)});
    }
    vx2dPolyLine<double> outline(std::move(points));
    // The last point lies one step short of the full turn, so the outline has to be closed back to
    // the first.
    outline.Close();
    return outline;
}

vxContourTurningTool MakeTurningTool()
{
    // A square with sides of 9, closed by hand: its first corner is repeated at the end.
    const vx2dContour<double> insert(vx2dPolyLine<double>({{0, 0}, {9, 0}, {9, 9}, {0, 9}, {0, 0}}));
    const vxContourTurningSolidDefinition holder(
        vx2dContour<double>(DrawHolder()), 20, HolderHand::Right, ShankType::Rectangular, Units::Metric);
    return {{vxHolderDefinition(holder), 4}, insert};
}

void MeshTurningTool(benchmark::State& state)
{
    const vxContourTurningTool tool = MakeTurningTool();
    for (auto _ : state)
        benchmark::DoNotOptimize(vxToolMeshCreator(tool, {}).GetMesh(ToolParts::All));
}

void ExtrudeOutlineOnly(benchmark::State& state)
{
    const vx2dPolyLine<double> outline = DrawHolder();
    // The end of 20 is the number that the holder gets in MakeTurningTool; change them together to
    // keep the two comparable.
    for (auto _ : state)
        benchmark::DoNotOptimize(CreatePrismMesh({&outline, 1}, {.end = 20}, Units::Metric));
}

void MeshOpticDiamond(benchmark::State& state)
{
    const vxOpticDiamondTool tool;
    for (auto _ : state)
        benchmark::DoNotOptimize(vxToolMeshCreator(tool, {}).GetMesh(ToolParts::All));
}

BENCHMARK(MeshTurningTool)->Unit(benchmark::kMillisecond);
BENCHMARK(ExtrudeOutlineOnly)->Unit(benchmark::kMillisecond);
BENCHMARK(MeshOpticDiamond)->Unit(benchmark::kMillisecond);

} // namespace
