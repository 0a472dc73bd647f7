/*
 * Finds where a closed outline crosses itself, and takes one apart at corners it visits twice.
 * Crossings come from testing pairs of edges whose boxes meet. Splitting compares coordinates
 * exactly, so a crossing splits an outline only if it is a corner on both ways through.
 */
#include <cadcam/polygons/selfcrossings.h>

#include <cadcam/curves/meeting/segments.h>
#include <cadcam/values/BoxTree.h>

#include <cstddef>
#include <map>
#include <optional>
#include <utility>

namespace cadcam
{
namespace
{

using Point = vxTPoint2d<double>;

} // namespace

std::vector<Point> GetSelfCrossings(const std::vector<Point>& outline)
{
    std::vector<BoxTree::Box> boxes;
    // Box i belongs to the edge from point i to point i + 1, so the indexes that the tree finds
    // are also those of the points.
    for (std::size_t end = 1; end < outline.size(); ++end)
    {
        boxes.push_back({outline[end - 1], outline[end - 1]});
        boxes.back().Extend(outline[end]);
    }
    const BoxTree tree = BoxTree::FromCurve(boxes);

    std::vector<Point> crossings;
    for (std::size_t edge = 0; edge < boxes.size(); ++edge)
        for (const std::size_t other : tree.Find(boxes[edge]))
        {
            // Leaves out the edge itself, the next one, which shares a corner with it, and pairs
            // already tested from the other side.
            if (other <= edge + 1)
                continue;
            if (const auto crossing =
                    vxIsIntersect::GetCrossing(outline[edge], outline[edge + 1], outline[other], outline[other + 1]))
                crossings.push_back(*crossing);
        }
    return crossings;
}

std::vector<std::vector<Point>> SplitIntoLoops(const std::vector<Point>& outline)
{
    std::vector<std::vector<Point>> loops;
    std::vector<Point> way;                                  // without any point twice
    std::map<std::pair<double, double>, std::size_t> places; // of its points
    for (const Point& point : outline)
    {
        const auto [place, isNew] = places.try_emplace({point.x, point.y}, way.size());
        if (isNew)
        {
            way.push_back(point);
            continue;
        }
        const std::size_t start = place->second;
        // There and back, as in A B A, leaves just two points here and encloses nothing.
        if (way.size() - start > 2)
        {
            loops.emplace_back(way.begin() + static_cast<std::ptrdiff_t>(start), way.end());
            loops.back().push_back(point);
        }
        // The corner itself stays, and the outline goes on from it. A B C D B E A gives B C D B
        // first, then A B E A.
        for (; way.size() > start + 1; way.pop_back())
            places.erase({way.back().x, way.back().y});
    }
    return loops;
}

} // namespace cadcam
