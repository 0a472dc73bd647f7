/*
 * Times checking an outline for self-intersection, locating points against it, and fitting arcs to
 * an oval; the first two are also put to Boost. MakeWheel supplies the outline for all of them,
 * and Convert turns it into Boost's polygon. Outlines and query points are ready before the timed
 * loops begin.
 */
#include <cadcam/contours/vx2dSelfIntersectionChecker.h>
#include <cadcam/contours/vxPolyLineArcFitter.h>
#include <cadcam/curves/meeting/pointlocation.h>

#include <benchmark/benchmark.h>

#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wmaybe-uninitialized" // in its headers
#include <boost/geometry.hpp>
#include <boost/geometry/geometries/point_xy.hpp>
#include <boost/geometry/geometries/polygon.hpp>
#pragma GCC diagnostic pop

#include <cmath>
#include <numbers>
#include <utility>
#include <vector>

// Questions about the outline of a toothed wheel with 100,000 sides: does it meet itself, and which of a thousand
// points lie in it? Beside the answers of Boost.Geometry. And an oval as fine that becomes arcs again.

namespace
{

using Point = cadcam::vxTPoint2d<double>;
using Points = std::vector<Point>;
using PolyLine = cadcam::vx2dPolyLine<double>;
using BoostPoint = boost::geometry::model::d2::point_xy<double>;
using BoostPolygon = boost::geometry::model::polygon<BoostPoint, false>;

Points MakeWheel()
{
    constexpr int Sides = 100000;
    Points points;
    for (int i = 0; i < Sides; ++i)
    {
        const double angle = i * 2 * std::numbers::pi / Sides;
        // The radius runs between 95 and 105 in 200 waves, with 500 points for each wave.
        const double radius = 100 + 5 * std::sin(200 * angle);
        points.push_back({radius * std::cos(angle), radius * std::sin(angle)});
    }
    // Copies the first point instead of computing it for the full turn, so the ends match exactly
    // and not just up to rounding.
    points.push_back(points.front());
    return points;
}

Points MakeGrid()
{
    Points points;
    // The remainder picks one of 40 columns, from -110 to 104.5, and the whole-number division one
    // of 25 rows, from -106 to 98. The grid thus covers about the whole square around the wheel,
    // with points inside and outside.
    for (int i = 0; i < 1000; ++i)
        points.push_back({i % 40 * 5.5 - 110, i / 40 * 8.5 - 106});
    return points;
}

template <class Target>
Target Convert(const Points& points)
{
    Target target;
    for (const Point& point : points)
        boost::geometry::append(target, BoostPoint(point.x, point.y));
    return target;
}

void FindSelfIntersection(benchmark::State& state)
{
    const PolyLine wheel(MakeWheel());
    // The radius is a single value for each direction, so the outline can't cross itself and a hit
    // is a wrong answer. Without a hit there is no early way out: the check has to rule out a
    // meeting for the entire outline.
    for (auto _ : state)
        if (cadcam::vx2dSelfIntersectionChecker::HasSelfIntersection(wheel))
            state.SkipWithError("the wheel doesn't meet itself");
}

void FindSelfIntersectionWithBoost(benchmark::State& state)
{
    const auto wheel = Convert<BoostPolygon>(MakeWheel());
    // is_valid looks at more than crossings, among them the closing point and the direction of the
    // ring. The result therefore depends on MakeWheel going counterclockwise, as the false in
    // BoostPolygon demands.
    for (auto _ : state)
        if (!boost::geometry::is_valid(wheel))
            state.SkipWithError("the wheel doesn't meet itself");
}

void LocatePoints(benchmark::State& state)
{
    const PolyLine wheel(MakeWheel());
    const Points points = MakeGrid();
    for (auto _ : state)
        for (const Point& point : points)
            benchmark::DoNotOptimize(cadcam::GetPointLocation(point, wheel, 1e-12));
}

void LocatePointsWithBoost(benchmark::State& state)
{
    const auto wheel = Convert<BoostPolygon>(MakeWheel());
    const Points points = MakeGrid();
    // Takes no tolerance, unlike the call in LocatePoints, and doesn't count a point on the border
    // as within.
    for (auto _ : state)
        for (const Point& point : points)
            benchmark::DoNotOptimize(boost::geometry::within(BoostPoint(point.x, point.y), wheel));
}

void FitArcs(benchmark::State& state)
{
    Points points = MakeWheel();
    for (Point& point : points)
    {
        // Keeps only the direction of each wheel point and uses it as the parameter of an ellipse
        // with half axes 100 and 90, so the waves vanish. Equal points stay equal, so the oval
        // remains closed.
        const double angle = std::atan2(point.y, point.x);
        point = {100 * std::cos(angle), 90 * std::sin(angle)};
    }
    const PolyLine oval(std::move(points));
    // The fitter is made anew in each pass, so nothing is carried over from the one before.
    for (auto _ : state)
        benchmark::DoNotOptimize(cadcam::vxPolyLineArcFitter{150, true}.FitPolyLine(oval, 0.01));
}

BENCHMARK(FindSelfIntersection)->Unit(benchmark::kMillisecond);
BENCHMARK(FindSelfIntersectionWithBoost)->Unit(benchmark::kMillisecond);
BENCHMARK(LocatePoints)->Unit(benchmark::kMillisecond);
BENCHMARK(LocatePointsWithBoost)->Unit(benchmark::kMillisecond);
BENCHMARK(FitArcs)->Unit(benchmark::kMillisecond);

} // namespace
