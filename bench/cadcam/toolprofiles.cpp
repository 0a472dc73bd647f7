/*
 * Times the drawing of five profiles of one end mill as lines. DrawToolAndParts makes the
 * approximation and fetches the profiles in each iteration, whereas DrawLines has them ready
 * before its loop. The difference between the two is therefore what preparing the profiles takes.
 */
#include <cadcam/curves/making/polygonizing.h>
#include <cadcam/toolprofiles/vxRevolvedToolApproximation.h>
#include <cadcam/tools/revolved/vxEndMill.h>

#include <benchmark/benchmark.h>

/// A tool change asks for the outline of the whole tool and for that of each part, drawn with lines. Beside it, what
/// the lines alone take.

namespace
{

using namespace cadcam;
using Units = measures::vxMeasurable::Units;

/// An end mill in a collet chuck with its flange.
vxEndMill MakeMill()
{
    // The chuck begins with 10, where the arbor's last corner {10, 10} ends, and the arbor begins
    // with 6, half the mill's diameter. The second numbers start from 0 again for chuck and arbor,
    // so they don't tell the place on the whole tool.
    const vxHolderDefinition chuck({{10, 0},
                                    {14, 2},
                                    {14, 25},
                                    {20, 30},
                                    {20, 60},
                                    {25, 62},
                                    {25, 75},
                                    {31.5, 75},
                                    {31.5, 79},
                                    {28, 81},
                                    {28, 85},
                                    {31.5, 87},
                                    {31.5, 94}},
                                   Units::Metric);
    return vxEndMill({.diameter = 12,
                      .fluteLength = 26,
                      .shoulderLength = 45,
                      .holder = chuck,
                      .arbor = vxArborDefinition({{6, 0}, {6, 5}, {10, 10}}, Units::Metric),
                      .units = Units::Metric});
}

void DrawToolAndParts(benchmark::State& state)
{
    const vxEndMill mill = MakeMill();
    for (auto _ : state)
    {
        const vxRevolvedToolApproximation outlines(mill);
        // 15 is 8 + 4 + 2 + 1, thus the mask of all four parts together, followed by each part
        // alone. DrawLines must use the same masks and the same 0.01, or the two can't be
        // compared.
        for (const ToolParts::Mask parts : {15, 8, 4, 2, 1})
            benchmark::DoNotOptimize(PolygonizeGeometry(outlines.GetProfile(parts), 0.01));
    }
}

void DrawLines(benchmark::State& state)
{
    const vxRevolvedToolApproximation outlines(MakeMill());
    std::vector<vx2dContour<double>> profiles;
    for (const ToolParts::Mask parts : {15, 8, 4, 2, 1})
        profiles.push_back(outlines.GetProfile(parts));
    for (auto _ : state)
        for (const vx2dContour<double>& profile : profiles)
            benchmark::DoNotOptimize(PolygonizeGeometry(profile, 0.01));
}

BENCHMARK(DrawLines)->Unit(benchmark::kMicrosecond);
BENCHMARK(DrawToolAndParts)->Unit(benchmark::kMicrosecond);

} // namespace
