/*
 * Sets three frequent operations against hand-written counterparts: adding up the lengths of a
 * polyline, telling the types of two curves apart, and turning a circle into points. Each has one
 * harness that takes the variant as a callable, which BENCHMARK_CAPTURE passes in. The harness
 * prepares its input before the timed loop and reports items, so that the results read as lines,
 * pairs or points per second.
 */
#include <cadcam/curves/making/polygonizing.h>
#include <cadcam/curves/visitgeometry.h>

#include <benchmark/benchmark.h>

#include <cmath>
#include <memory>
#include <vector>

// What geometry algorithms do all the time: walk polylines, find out what two curves are, and turn arcs
// into lines. Each beside the code that
// one would write by hand.

namespace
{

using Arc = cadcam::vx2dArc<double>;
using Geometry = cadcam::vx2dGeometry<double>;
using Line = cadcam::vx2dLine<double>;
using Points = std::vector<Geometry::Point>;

constexpr int Count = 1000;

void MeasureLines(benchmark::State& state, auto measure)
{
    Points points;
    // Points at whole radians all lie on the unit circle, one radian apart, so each line is about
    // 0.96 long.
    for (int index = 0; index < Count; ++index)
        points.push_back({std::sin(index), std::cos(index)});
    const cadcam::vx2dPolyLine<double> polyLine(points);
    for (auto _ : state)
        benchmark::DoNotOptimize(measure(polyLine));
    state.SetItemsProcessed(state.iterations() * (Count - 1));
}

double GetLengthOfLines(const cadcam::vx2dPolyLine<double>& polyLine)
{
    double length = 0;
    for (const Line& line : polyLine.GetLines())
        length += line.GetLength();
    return length;
}

// Starting at the second point means that no points, or a single one, give 0, and that the
// unsigned index never goes below zero.
double GetLengthBetweenPoints(const cadcam::vx2dPolyLine<double>& polyLine)
{
    const Points& points = polyLine.GetPoints();
    double length = 0;
    for (std::size_t next = 1; next < points.size(); ++next)
        length += GetLength(points[next] - points[next - 1]);
    return length;
}

void TellApart(benchmark::State& state, auto compare)
{
    std::vector<std::unique_ptr<Geometry>> curves;
    for (int index = 0; index < Count; ++index)
        if (index % 7 < 3)
            curves.push_back(std::make_unique<Arc>());
        else
            curves.push_back(std::make_unique<Line>());

    for (auto _ : state)
        for (std::size_t next = 1; next < curves.size(); ++next)
            benchmark::DoNotOptimize(compare(*curves[next - 1], *curves[next]));
    state.SetItemsProcessed(state.iterations() * (Count - 1));
}

int VisitBoth(const Geometry& first, const Geometry& second)
{
    return cadcam::VisitPair(
        first,
        second,
        [](const Line&, const Line&) { return 0; },
        [](const Line&, const Arc&) { return 1; },
        [](const Arc&, const Line&) { return 2; },
        [](const Arc&, const Arc&) { return 3; });
}

// Gives the same numbers as VisitBoth: an arc in first place counts 2, in second place 1, so an
// arc and a line give 2. Whatever isn't an arc is taken for a line, which holds for the curves
// that TellApart makes.
int CastBoth(const Geometry& first, const Geometry& second)
{
    const bool isFirstArc = dynamic_cast<const Arc*>(&first) != nullptr;
    const bool isSecondArc = dynamic_cast<const Arc*>(&second) != nullptr;
    return (isFirstArc ? 2 : 0) + (isSecondArc ? 1 : 0);
}

void TurnIntoLines(benchmark::State& state, auto turn)
{
    const Arc circle({1, 2}, 10, 0, 360);
    std::size_t points = 0;
    for (auto _ : state)
        points += turn(circle).size();
    // Counts the points produced rather than the circles, so the rates stay comparable if the two
    // variants give different numbers of points.
    state.SetItemsProcessed(static_cast<std::int64_t>(points));
}

Points Polygonize(const Arc& circle)
{
    return cadcam::PolygonizeGeometry(circle, 1e-5).GetPoints();
}

Points GetPointsOfCircle(const Arc& circle)
{
    // The middle of a chord is 10 * (1 - cos(pi / 2222)) from the circle, which is about 1e-5, the
    // value that Polygonize passes. Another radius or tolerance needs another count.
    const int count = 2222; // as many as the tolerance takes
    Points points;
    // Runs up to and including count, so there are 2223 points and the last one falls on the first
    // again, but for rounding.
    for (int index = 0; index <= count; ++index)
    {
        const double angle = index * (2 * M_PI / count);
        points.push_back(circle.GetCenter() + circle.GetRadius() * Arc::Point{std::cos(angle), std::sin(angle)});
    }
    return points;
}

BENCHMARK_CAPTURE(MeasureLines, GetLines, GetLengthOfLines);
BENCHMARK_CAPTURE(MeasureLines, points, GetLengthBetweenPoints);
BENCHMARK_CAPTURE(TellApart, VisitPair, VisitBoth);
BENCHMARK_CAPTURE(TellApart, dynamic_cast, CastBoth);
BENCHMARK_CAPTURE(TurnIntoLines, PolygonizeGeometry, Polygonize);
BENCHMARK_CAPTURE(TurnIntoLines, sinesAndCosines, GetPointsOfCircle);

} // namespace
