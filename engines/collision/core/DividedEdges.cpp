/*
 * Finds the edges on which ends of lone edges lie, and stores for each the joined hashes of its
 * parts. The ends are sorted by x once, so that an edge is compared only with the points in its
 * own range of x. An edge without such points gets no entry, and its hash is computed when it is
 * asked for.
 */
#include <engines/collision/core/DividedEdges.h>

#include <engines/collision/core/rims.h>

#include <algorithm>
#include <vector>

namespace collision
{
namespace
{

// Counted over all edges together. Once it is exceeded, the entries found by then stay, and the
// remaining edges count as undivided.
constexpr std::size_t MostComparisons = 20000000; ///< a mesh in shreds isn't worth more time

struct Point
{
    Vector place;
    std::uint32_t number;
};

/// From left to right.
std::vector<Point> CollectEnds(std::span<const Edge> edges, std::span<const cadcam::vxTPoint3d<float>> points)
{
    std::vector<Point> ends;
    for (const auto& [low, high] : edges)
        for (const std::uint32_t point : {low, high})
            ends.push_back({Vector(points[point]), point});
    // The number comes second so that copies of a point lie side by side even where others share
    // its x; unique() relies on that.
    const auto getOrder = [](const Point& point) { return std::pair(point.place.x, point.number); };
    std::ranges::sort(ends, {}, getOrder);
    const auto again = std::ranges::unique(ends, {}, &Point::number);
    ends.erase(again.begin(), again.end());
    return ends;
}

} // namespace

DividedEdges::DividedEdges(std::span<const Edge> edges, std::span<const Edge> lone,
                           std::span<const cadcam::vxTPoint3d<float>> points)
{
    const std::vector<Point> ends = CollectEnds(lone, points);
    double greatest = 0;
    for (const Point& end : ends)
        greatest = std::max(greatest, GetLength(end.place));
    const double tolerance = FileRounding * greatest;
    std::size_t comparisons = 0;
    std::vector<std::pair<double, std::uint32_t>> between; // by their distance from the lower end
    for (const auto& [low, high] : edges)
    {
        const Vector from(points[low]);
        const Vector along = Vector(points[high]) - from;
        const double length = GetLength(along);
        // A dividing point keeps more than 2 tolerances from both ends, so there is no room for
        // one here. This also keeps a length of 0 out of the division below.
        if (length <= 4 * tolerance)
            continue;
        between.clear();
        const auto getX = [](const Point& point) { return point.place.x; };
        const double left = from.x + std::min(along.x, 0.0) - tolerance;
        const double right = from.x + std::max(along.x, 0.0) + tolerance;
        for (auto next = std::ranges::lower_bound(ends, left, {}, getX); next != ends.end() && getX(*next) <= right;
             ++next)
        {
            if (++comparisons > MostComparisons)
                return;
            const Vector place = next->place - from;
            const double distance = Dot(place, along) / length;
            if (distance > 2 * tolerance && distance < length - 2 * tolerance &&
                GetLength(place - distance / length * along) <= tolerance)
                between.emplace_back(distance, next->number);
        }
        if (between.empty())
            continue;
        std::ranges::sort(between);
        between.emplace_back(length, high);
        std::uint64_t hash = 0;
        std::uint32_t last = low;
        for (const auto& [distance, point] : between)
        {
            // Numbers needn't ascend along the edge: from 3 to 9 with point 1 between them, this
            // gives HashEdge(1, 3) ^ HashEdge(1, 9).
            hash ^= HashEdge(std::min(last, point), std::max(last, point));
            last = point;
        }
        m_hashes[{low, high}] = hash;
    }
}

} // namespace collision
