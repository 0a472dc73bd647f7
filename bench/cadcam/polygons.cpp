#include <cadcam/curves/pointlocation.h>
#include <cadcam/curves/vxIsIntersect.h>

#include <benchmark/benchmark.h>

#include <cmath>
#include <cstdint>
#include <numbers>

#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wmaybe-uninitialized" // within Boost
#include <boost/geometry.hpp>
#include <boost/geometry/geometries/point_xy.hpp>
#include <boost/geometry/geometries/polygon.hpp>
#pragma GCC diagnostic pop

/// Whether one gear lies inside another one that is a little larger, and whether their outlines meet, beside Boost. The
/// number is that of the corners.

namespace
{

using PolyLine = cadcam::vx2dPolyLine<double>;
using BoostPoint = boost::geometry::model::d2::point_xy<double>;
using BoostPolygon = boost::geometry::model::polygon<BoostPoint>;

PolyLine MakeGear(std::int64_t cornerCount, double radius)
{
    PolyLine gear;
    for (std::int64_t i = 0; i < cornerCount; ++i)
    {
        const double angle = -2 * std::numbers::pi * static_cast<double>(i) / static_cast<double>(cornerCount);
        const double distance = radius + 2 * std::sin(40 * angle);
        gear.GetPoints().push_back({distance * std::cos(angle), distance * std::sin(angle)});
    }
    gear.GetPoints().push_back(gear.GetStartPoint());
    return gear;
}

BoostPolygon ToBoost(const PolyLine& polyLine)
{
    BoostPolygon polygon;
    for (const auto& [x, y] : polyLine.GetPoints())
        polygon.outer().push_back({x, y});
    return polygon;
}

void IsInside(benchmark::State& state)
{
    const PolyLine outer = MakeGear(state.range(0), 100);
    const PolyLine inner = MakeGear(state.range(0), 99);
    for (auto _ : state)
        if (!IsPolygonInsidePolygon(outer, inner))
            state.SkipWithError("not inside");
}
void IsInsideByBoost(benchmark::State& state)
{
    const BoostPolygon outer = ToBoost(MakeGear(state.range(0), 100));
    const BoostPolygon inner = ToBoost(MakeGear(state.range(0), 99));
    for (auto _ : state)
        if (!boost::geometry::covered_by(inner, outer))
            state.SkipWithError("not inside");
}

void DoOutlinesMeet(benchmark::State& state)
{
    const PolyLine outer = MakeGear(state.range(0), 100);
    const PolyLine inner = MakeGear(state.range(0), 99);
    for (auto _ : state)
        if (cadcam::vxIsIntersect::IsIntersect(outer, inner))
            state.SkipWithError("they meet");
}
void DoOutlinesMeetByBoost(benchmark::State& state)
{
    const BoostPolygon outer = ToBoost(MakeGear(state.range(0), 100));
    const BoostPolygon inner = ToBoost(MakeGear(state.range(0), 99));
    const boost::geometry::model::linestring<BoostPoint> outerLine(outer.outer().begin(), outer.outer().end());
    const boost::geometry::model::linestring<BoostPoint> innerLine(inner.outer().begin(), inner.outer().end());
    for (auto _ : state)
        if (boost::geometry::intersects(outerLine, innerLine))
            state.SkipWithError("they meet");
}

void IntersectContours(benchmark::State& state)
{
    const cadcam::vx2dContour<double> first(MakeGear(state.range(0), 100));
    const cadcam::vx2dContour<double> second(MakeGear(state.range(0), 99).GetPoints());
    for (auto _ : state)
        benchmark::DoNotOptimize(cadcam::vxIsIntersect::GetIntersections(first, second));
}

void CutContour(benchmark::State& state)
{
    const cadcam::vx2dContour<double> contour(MakeGear(state.range(0), 100));
    const cadcam::vx2dLine<double> line({-200, 0.5}, {200, 1});
    for (auto _ : state)
        benchmark::DoNotOptimize(cadcam::vxIsIntersect::GetIntersections(line, contour));
}

BENCHMARK(IsInside)->Arg(4)->Arg(400)->Arg(10000)->Unit(benchmark::kMicrosecond);
BENCHMARK(IsInsideByBoost)->Arg(4)->Arg(400)->Arg(10000)->Unit(benchmark::kMicrosecond);
BENCHMARK(DoOutlinesMeet)->Arg(400)->Arg(10000)->Unit(benchmark::kMicrosecond);
BENCHMARK(DoOutlinesMeetByBoost)->Arg(400)->Arg(10000)->Unit(benchmark::kMicrosecond);
BENCHMARK(IntersectContours)->Arg(400)->Arg(10000)->Unit(benchmark::kMicrosecond);
BENCHMARK(CutContour)->Arg(4)->Arg(400)->Arg(10000)->Unit(benchmark::kMicrosecond);

} // namespace
