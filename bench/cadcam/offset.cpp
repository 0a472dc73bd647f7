/*
 * Times moving an outline outwards or inwards, with the project's contour offsetter and with
 * Boost's buffer. MakeWheel and MakeComb produce closed lists of points; the one to use is a
 * template argument of the benchmark, while the distance is handed over at registration and the
 * number of sides comes from the benchmark's argument. The outlines are built and converted before
 * the timed loop.
 */
#include <cadcam/offset/vx2dContourOffsetterImpl.h>

#include <benchmark/benchmark.h>

#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wmaybe-uninitialized" // in its headers
#include <boost/geometry.hpp>
#include <boost/geometry/geometries/multi_polygon.hpp>
#include <boost/geometry/geometries/point_xy.hpp>
#include <boost/geometry/geometries/polygon.hpp>
#pragma GCC diagnostic pop

#include <cmath>
#include <numbers>
#include <vector>

// An outline of many lines grows or shrinks by 1: a wheel with wavy teeth, and a comb of narrow ones, which a ray meets
// by the thousand. Ten times as many lines should take little more than ten times as long. Beside the buffer of
// Boost.Geometry, which knows no arcs and puts short lines in their place.

namespace
{

using Point = cadcam::vxTPoint2d<double>;
using Points = std::vector<Point>;

Points MakeWheel(int sides)
{
    Points points;
    for (int i = 0; i < sides; ++i)
    {
        const double angle = i * 2 * std::numbers::pi / sides;
        // The whole-number division gives 20 waves for 1000 sides and 200 for 10000, so each wave
        // keeps 50 points and only the number of teeth grows. Below 50 sides it yields 0 and the
        // wheel is a plain polygon.
        const double radius = 100 + 5 * std::sin(sides / 50 * angle);
        points.push_back({radius * std::cos(angle), radius * std::sin(angle)});
    }
    points.push_back(points.front());
    return points;
}

Points MakeComb(int sides)
{
    Points points;
    // Stops two short because the two lower corners complete the count. Even points lie at height
    // 0 and odd ones between 50 and 53, so the tips are 5 apart and not all equally high.
    for (int i = 0; i + 2 < sides; ++i)
        points.push_back({i * 2.5, i % 2 == 0 ? 0 : 50 + i % 7 * 0.5});
    points.push_back({sides * 2.5, -10});
    points.push_back({0, -10});
    points.push_back(points.front());
    return points;
}

template <Points (*makeOutline)(int)>
void Offset(benchmark::State& state, double distance)
{
    const std::vector<cadcam::vx2dContour<double>> outline = {
        cadcam::vx2dContour<double>(makeOutline(static_cast<int>(state.range(0))))};
    // Moving these outlines by 1 must leave something over, so an empty result counts as a failure
    // and not as a fast run.
    for (auto _ : state)
        if (cadcam::vx2dContourOffsetterImpl::OffsetClosedContours(outline, distance).empty())
            state.SkipWithError("the outline has vanished");
}

template <Points (*makeOutline)(int)>
void OffsetWithBoost(benchmark::State& state, double distance)
{
    namespace buffer = boost::geometry::strategy::buffer;
    using BoostPoint = boost::geometry::model::d2::point_xy<double>;
    using Polygon = boost::geometry::model::polygon<BoostPoint, false>;
    // Round corners become parts of a 90-sided circle. At distance 1 its sides run at most about
    // 0.0006 inside the true arc.
    constexpr int PointsOfCircle = 90;

    Polygon outline;
    for (const Point& point : makeOutline(static_cast<int>(state.range(0))))
        boost::geometry::append(outline, BoostPoint(point.x, point.y));
    // The polygon type wants counterclockwise points. The wheel has them, but the comb runs
    // rightwards along its teeth and back underneath, which is clockwise; this call turns it
    // round.
    boost::geometry::correct(outline);
    for (auto _ : state)
    {
        boost::geometry::model::multi_polygon<Polygon> result;
        boost::geometry::buffer(outline,
                                result,
                                buffer::distance_symmetric<double>(distance),
                                buffer::side_straight(),
                                buffer::join_round(PointsOfCircle),
                                buffer::end_round(PointsOfCircle),
                                buffer::point_circle(PointsOfCircle));
        if (result.empty())
            state.SkipWithError("the outline has vanished");
    }
}

// The distance given here is passed on to the benchmark function after its state in each run.
template <class Benchmark>
void Register(const char* name, Benchmark run, double distance)
{
    benchmark::RegisterBenchmark(name, run, distance)->Arg(1000)->Arg(10000)->Unit(benchmark::kMillisecond);
}

// The constant exists for the side effect of its initializer, which registers the benchmarks while
// the program starts. The names are built by hand here because each function is registered with
// several distances or outlines.
const bool AreRegistered = []
{
    Register("Wheel/grow", Offset<MakeWheel>, 1);
    Register("Wheel/grow/Boost", OffsetWithBoost<MakeWheel>, 1);
    Register("Wheel/shrink", Offset<MakeWheel>, -1);
    Register("Wheel/shrink/Boost", OffsetWithBoost<MakeWheel>, -1);
    Register("Comb/grow", Offset<MakeComb>, 1);
    Register("Comb/grow/Boost", OffsetWithBoost<MakeComb>, 1);
    return true;
}();

} // namespace
