/*
 * Times the distance from one fixed point to a chain of 1000 points, for two curve types of the
 * project and for a Boost linestring. All get the same coordinates from MakePoints, and the curves
 * are built before the timed loop.
 */
#include <cadcam/curves/measuring/vxMinSquaredDistance.h>

#include <cadcam/curves/vx2dContour.h>

#include <benchmark/benchmark.h>
#include <boost/geometry.hpp>

#include <cmath>
#include <vector>

// How far a point is from a long polyline, beside Boost's answer to the same question.

namespace
{

using Point = cadcam::vxTPoint2d<double>;
using BoostPoint = boost::geometry::model::d2::point_xy<double>;

constexpr int Count = 1000;

// A template over the point type, so that both libraries get the same coordinates in their own
// type.
template <class AnyPoint>
std::vector<AnyPoint> MakePoints()
{
    std::vector<AnyPoint> points;
    for (int index = 0; index < Count; ++index)
        points.push_back({std::sin(index), std::cos(index)});
    return points;
}

template <class Curve>
void MeasureDistance(benchmark::State& state)
{
    const Curve curve(MakePoints<Point>());
    for (auto _ : state)
        benchmark::DoNotOptimize(cadcam::vxMinSquaredDistance::Calculate({0.5, 3}, curve));
    state.SetItemsProcessed(state.iterations() * (Count - 1));
}

void MeasureBoostDistance(benchmark::State& state)
{
    const std::vector<BoostPoint> points = MakePoints<BoostPoint>();
    const boost::geometry::model::linestring<BoostPoint> line(points.begin(), points.end());
    // For points in the plane comparable_distance leaves out the square root, which matches the
    // squared distance asked of the project's function.
    for (auto _ : state)
        benchmark::DoNotOptimize(boost::geometry::comparable_distance(BoostPoint(0.5, 3), line));
    state.SetItemsProcessed(state.iterations() * (Count - 1));
}

BENCHMARK(MeasureDistance<cadcam::vx2dPolyLine<double>>);
BENCHMARK(MeasureDistance<cadcam::vx2dContour<double>>);
BENCHMARK(MeasureBoostDistance);

} // namespace
