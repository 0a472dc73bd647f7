/*
 * Times the union of two wavy outlines, once through the project's boolean operations and once
 * through Boost.Geometry. Both benchmarks take their shapes from MakeGear and build them before
 * the timing loop, so only the union itself is measured. Rows with the same argument compare the
 * same pair of shapes.
 */
#include <cadcam/polygons/vx2dPolygonBooleanOperations.h>

#include <benchmark/benchmark.h>

#include <cmath>
#include <cstdint>
#include <numbers>

#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wmaybe-uninitialized" // within Boost
#include <boost/geometry.hpp>
#include <boost/geometry/geometries/multi_polygon.hpp>
#include <boost/geometry/geometries/point_xy.hpp>
#include <boost/geometry/geometries/polygon.hpp>
#pragma GCC diagnostic pop

/// The union of two gears that stand a little apart, beside Boost with ordinary numbers: faster, but it loses parts of
/// shapes that lie side by side. The number is that of the corners.

namespace
{

using PolyLine = cadcam::vx2dPolyLine<double>;
using BoostPolygon = boost::geometry::model::polygon<boost::geometry::model::d2::point_xy<double>>;
using BoostPolygons = boost::geometry::model::multi_polygon<BoostPolygon>;

PolyLine MakeGear(std::int64_t cornerCount, double x)
{
    PolyLine gear;
    for (std::int64_t i = 0; i < cornerCount; ++i)
    {
        // The minus sign makes the corners run clockwise, the order that Boost's polygon type
        // expects of an outer ring by default.
        const double angle = -2 * std::numbers::pi * static_cast<double>(i) / static_cast<double>(cornerCount);
        // The distance swings between 98 and 102 in 40 waves. With 400 corners each wave has 10 of
        // them; with 4 corners the sine is about 0 each time, which leaves a plain square.
        const double distance = 100 + 2 * std::sin(40 * angle);
        gear.GetPoints().push_back({x + distance * std::cos(angle), distance * std::sin(angle)});
    }
    // Boost's polygon is closed by default too, so ToBoost can copy the points one for one.
    gear.GetPoints().push_back(gear.GetStartPoint());
    return gear;
}

void Unite(benchmark::State& state)
{
    const std::vector<PolyLine> first = {MakeGear(state.range(0), 0)};
    const std::vector<PolyLine> second = {MakeGear(state.range(0), 3)};
    for (auto _ : state)
        benchmark::DoNotOptimize(
            cadcam::vx2dPolygonBooleanOperations::ApplyToPolyLines(first, second, cadcam::vx2dBooleanOperation::Union));
}

BoostPolygons ToBoost(const PolyLine& polyLine)
{
    BoostPolygon polygon;
    for (const auto& [x, y] : polyLine.GetPoints())
        polygon.outer().push_back({x, y});
    return {polygon};
}

void UniteByBoost(benchmark::State& state)
{
    const BoostPolygons first = ToBoost(MakeGear(state.range(0), 0));
    const BoostPolygons second = ToBoost(MakeGear(state.range(0), 3));
    for (auto _ : state)
    {
        // Declared within the loop so that each pass starts from an empty result; making and
        // releasing it is part of the measured time.
        BoostPolygons united;
        boost::geometry::union_(first, second, united);
        benchmark::DoNotOptimize(united);
    }
}

BENCHMARK(Unite)->Arg(4)->Arg(400)->Arg(10000)->Unit(benchmark::kMicrosecond);
BENCHMARK(UniteByBoost)->Arg(4)->Arg(400)->Arg(10000)->Unit(benchmark::kMicrosecond);

} // namespace
