/*
 * Compares cadcam::BoxTree with Boost's R-tree on the same boxes and the same queries. OurTree and
 * BoostTree offer the same two operations, construction from a vector of boxes and Count, so that
 * the templates Build and Search can time either one. The random numbers come from generators with
 * the default seed, so both trees see identical data.
 */
#include <cadcam/values/BoxTree.h>

#include <benchmark/benchmark.h>
#include <boost/geometry/geometries/box.hpp>
#include <boost/geometry/geometries/point_xy.hpp>
#include <boost/geometry/index/rtree.hpp>

#include <algorithm>
#include <cmath>
#include <cstddef>
#include <random>
#include <utility>
#include <vector>

/// A million short pieces of a spiral toolpath: the time to build a tree over their boxes, and the time of a thousand
/// searches for the pieces near a place, beside the R-tree of Boost. The pieces come as they follow each other, or
/// shuffled. Ours also gives what it finds in the order of the pieces.

namespace
{

using Box = cadcam::BoxTree::Box;

constexpr std::size_t BoxCount = 1'000'000;
constexpr std::size_t QueryCount = 1'000;

enum Order
{
    AlongTheCurve,
    Shuffled
};

std::vector<Box> MakeBoxes(Order order)
{
    const auto getPoint = [](std::size_t index)
    {
        // The angle is the root of the index and the radius is half the angle, which keeps the
        // pieces about equally long: the angle grows by 1 / (2 * angle) per step, times angle / 2
        // gives about 0.25. At index 1,000,000 the angle is 1000 and the radius 500.
        const double angle = std::sqrt(static_cast<double>(index));
        return cadcam::vxTPoint2d<double>{angle / 2 * std::cos(angle), angle / 2 * std::sin(angle)};
    };
    std::vector<Box> boxes(BoxCount);
    for (std::size_t index = 0; index < BoxCount; ++index)
    {
        // Box i spans the points i and i + 1, so neighbours in the vector share a point.
        boxes[index].Extend(getPoint(index));
        boxes[index].Extend(getPoint(index + 1));
    }
    if (order == Shuffled)
        std::ranges::shuffle(boxes, std::mt19937());
    return boxes;
}

std::vector<Box> MakeQueries()
{
    std::mt19937 random;
    // The corners of this square are about 495 from the centre, still within the spiral's outer
    // radius of 500, so queries don't land in the empty space around it.
    std::uniform_real_distribution<double> place(-350, 350);
    std::vector<Box> queries(QueryCount);
    for (Box& query : queries)
    {
        query.Extend(cadcam::vxTPoint2d<double>{place(random), place(random)});
        query.Inflate({1, 1});
    }
    return queries;
}

class OurTree
{
public:
    explicit OurTree(const std::vector<Box>& boxes) : m_tree(boxes) {}
    // Collects the hits before counting them, as BoostTree does, so both searches pay for storing
    // their results.
    [[nodiscard]] std::size_t Count(const Box& query) const { return m_tree.Find(query).size(); }

private:
    cadcam::BoxTree m_tree;
};

class BoostTree
{
public:
    // Handing over all entries at once lets Boost pack the tree in bulk rather than insert one
    // entry after another.
    explicit BoostTree(const std::vector<Box>& boxes) : m_tree(MakeEntries(boxes)) {}
    [[nodiscard]] std::size_t Count(const Box& query) const
    {
        std::vector<Entry> found;
        m_tree.query(boost::geometry::index::intersects(ToBoost(query)), std::back_inserter(found));
        return found.size();
    }

private:
    using Point = boost::geometry::model::d2::point_xy<double>;
    using BoostBox = boost::geometry::model::box<Point>;
    using Entry = std::pair<BoostBox, std::size_t>;

    static BoostBox ToBoost(const Box& box) { return {{box.min.x, box.min.y}, {box.max.x, box.max.y}}; }
    static std::vector<Entry> MakeEntries(const std::vector<Box>& boxes)
    {
        std::vector<Entry> entries;
        entries.reserve(boxes.size());
        // The size is read before the new entry is added, so it equals the index of the box: the
        // first gets 0, the next 1.
        for (const Box& box : boxes)
            entries.emplace_back(ToBoost(box), entries.size());
        return entries;
    }

    boost::geometry::index::rtree<Entry, boost::geometry::index::rstar<16>> m_tree;
};

// The time covers building the tree and destroying it again, and for BoostTree also the conversion
// of the boxes to entries.
template <class Tree, Order order>
void Build(benchmark::State& state)
{
    const std::vector<Box> boxes = MakeBoxes(order);
    for (auto _ : state)
        benchmark::DoNotOptimize(Tree(boxes));
}

template <class Tree, Order order>
void Search(benchmark::State& state)
{
    const Tree tree(MakeBoxes(order));
    const std::vector<Box> queries = MakeQueries();
    std::size_t found = 0;
    for (auto _ : state)
        for (const Box& query : queries)
            found += tree.Count(query);
    // The sum runs over all iterations, and kAvgIterations divides it by their number. What is
    // shown is the hits of one pass over the queries, which can be compared between the two trees.
    state.counters["found"] = benchmark::Counter(static_cast<double>(found), benchmark::Counter::kAvgIterations);
}

BENCHMARK(Build<OurTree, AlongTheCurve>)->Unit(benchmark::kMillisecond);
BENCHMARK(Build<BoostTree, AlongTheCurve>)->Unit(benchmark::kMillisecond);
BENCHMARK(Build<OurTree, Shuffled>)->Unit(benchmark::kMillisecond);
BENCHMARK(Build<BoostTree, Shuffled>)->Unit(benchmark::kMillisecond);

BENCHMARK(Search<OurTree, AlongTheCurve>)->Unit(benchmark::kMillisecond);
BENCHMARK(Search<BoostTree, AlongTheCurve>)->Unit(benchmark::kMillisecond);
BENCHMARK(Search<OurTree, Shuffled>)->Unit(benchmark::kMillisecond);
BENCHMARK(Search<BoostTree, Shuffled>)->Unit(benchmark::kMillisecond);

} // namespace
