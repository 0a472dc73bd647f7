/*
 * Times the filling of a closed wavy outline by two triangulators, and the making of a prism from
 * it. The benchmark's argument is the number of corners, and MakeWavyOutline gives the same
 * outline to all three for the same number. From 2000 to 16000 corners the time would grow about 8
 * times if it were linear and 64 times if it were quadratic.
 */
#include <cadcam/solidmeshes/triangulating.h>
#include <cadcam/solidmeshes/prism.h>

#include <benchmark/benchmark.h>

#include <libwildmagic/Wm5TriangulateEC.h>

#include <cmath>
#include <numbers>
#include <vector>

// Filling the outline of a holder with triangles, beside the ear clipping of the Wild Magic library.

namespace
{

using PolyLine = cadcam::vx2dPolyLine<double>;

PolyLine MakeWavyOutline(std::int64_t corners)
{
    PolyLine outline;
    for (std::int64_t i = 0; i < corners; ++i)
    {
        const double angle = static_cast<double>(i) * 2 * std::numbers::pi / static_cast<double>(corners);
        // Thirteen waves between 80 and 120 give the outline hollows, while the steadily growing
        // angle keeps it from crossing itself.
        const double radius = 100 + 20 * std::sin(13 * angle);
        outline.GetPoints().push_back({radius * std::cos(angle), radius * std::sin(angle)});
    }
    outline.Close();
    return outline;
}

void Triangulate(benchmark::State& state)
{
    const PolyLine outline = MakeWavyOutline(state.range(0));
    for (auto _ : state)
        benchmark::DoNotOptimize(cadcam::TriangulatePolygons({&outline, 1}));
}

void TriangulateWithWildMagic(benchmark::State& state)
{
    const PolyLine outline = MakeWavyOutline(state.range(0));
    std::vector<Wm5::Vector2d> corners;
    for (const cadcam::vxTPoint2d<double>& point : outline.GetPoints())
        corners.emplace_back(point.x, point.y);
    // Closing the outline repeated its first point at the end; ear clipping wants each corner
    // once.
    corners.pop_back();
    for (auto _ : state)
    {
        // Made anew each time, so that its growth is timed as well.
        std::vector<int> triangles;
        benchmark::DoNotOptimize(Wm5::TriangulateEC<double>(corners, Wm5::Query::QT_REAL, 0, triangles));
    }
}

void MakePrism(benchmark::State& state)
{
    const PolyLine outline = MakeWavyOutline(state.range(0));
    for (auto _ : state)
        benchmark::DoNotOptimize(
            cadcam::CreatePrismMesh({&outline, 1}, {.end = 10}, measures::vxMeasurable::Units::Metric));
}

BENCHMARK(Triangulate)->Arg(2000)->Arg(16000)->Unit(benchmark::kMillisecond);
BENCHMARK(TriangulateWithWildMagic)->Arg(2000)->Arg(16000)->Unit(benchmark::kMillisecond);
BENCHMARK(MakePrism)->Arg(2000)->Arg(16000)->Unit(benchmark::kMillisecond);

} // namespace
