/*
 * Times three ways to come by one and the same tool mesh: revolving its profile, copying the
 * finished arrays, and welding triangles that arrive loose. MakeTool supplies the mesh for each of
 * them, so within one number type the figures concern the same triangles. Revolving and copying
 * are timed for float and double, welding for float.
 */
#include <cadcam/curves/vx2dArc.h>
#include <cadcam/curves/vx2dContour.h>
#include <cadcam/curves/vx2dLine.h>
#include <cadcam/curves/vx2dPolyLine.h>
#include <cadcam/solidmeshes/revolvedmesh.h>

#include <benchmark/benchmark.h>

/// A ball-nosed mill of 12 mm in its holder, as it is shown and checked, beside what can't be avoided: to write its
/// bytes. What a mesh costs whose triangles find their neighbours afterwards shows why they are written joined.

namespace
{

using Units = measures::vxMeasurable::Units;

template <class T>
cadcam::vxTMesh<T> MakeTool()
{
    using Line = cadcam::vx2dLine<double>;
    // The pieces run from the tip upwards, and each begins where the one before it ends: the arc
    // about (0, 6) goes from (0, 0) at 270 degrees through 90 degrees to (6, 6), where the first
    // line starts.
    cadcam::vx2dContour<double> profile;
    profile.PushBack(cadcam::vx2dArc<double>({0, 6}, 6, 270, 90));
    profile.PushBack(Line({6, 6}, {6, 50}));
    profile.PushBack(cadcam::vx2dPolyLine<double>({{6, 50},
                                                   {12, 50},
                                                   {16, 90},
                                                   {25, 90},
                                                   {25, 100},
                                                   {31.5, 100},
                                                   {31.5, 104},
                                                   {28, 106},
                                                   {28, 110},
                                                   {31.5, 112}}));
    profile.PushBack(Line({31.5, 112}, {31.5, 119}));
    return cadcam::CreateRevolvedMesh<T>(profile, 0.01, Units::Metric);
}

template <class T>
void CreateTool(benchmark::State& state)
{
    for (auto _ : state)
        benchmark::DoNotOptimize(MakeTool<T>());
    // Builds the tool once more outside the loop, so that counting doesn't add to the time.
    state.counters["triangles"] = static_cast<double>(MakeTool<T>().GetNumberOfTriangles());
}

template <class T>
void CopyBytes(benchmark::State& state)
{
    const cadcam::vxTMesh<T> tool = MakeTool<T>();
    for (auto _ : state)
    {
        // Both copies are allocated and freed within the loop, so the time holds that as well as
        // the moving of the bytes.
        std::vector points = tool.GetPoints();
        std::vector triangles = tool.GetTriangles();
        benchmark::DoNotOptimize(points.data());
        benchmark::DoNotOptimize(triangles.data());
    }
}

template <class T>
void WeldLooseTriangles(benchmark::State& state)
{
    const cadcam::vxTMesh<T> tool = MakeTool<T>();
    for (auto _ : state)
    {
        cadcam::vxContainerMeshDefines<T> loose(tool.GetPrecision());
        // Corners are handed over as points without their indices, so what joined the triangles is
        // lost and SetWelded has to find it again.
        for (std::size_t index = 0; index < tool.GetNumberOfTriangles(); ++index)
            loose.AddTriangle(
                tool.GetTriangleVertex(index, 0), tool.GetTriangleVertex(index, 1), tool.GetTriangleVertex(index, 2));
        cadcam::vxTMesh<T> welded(Units::Metric);
        welded.SetWelded(loose);
        benchmark::DoNotOptimize(welded);
    }
}

BENCHMARK(CreateTool<float>)->Unit(benchmark::kMicrosecond);
BENCHMARK(CopyBytes<float>)->Unit(benchmark::kMicrosecond);
BENCHMARK(WeldLooseTriangles<float>)->Unit(benchmark::kMicrosecond);
BENCHMARK(CreateTool<double>)->Unit(benchmark::kMicrosecond);
BENCHMARK(CopyBytes<double>)->Unit(benchmark::kMicrosecond);

} // namespace
