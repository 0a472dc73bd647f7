/*
 * Groups triangles that have the same three corners, whichever way they are wound, and picks from
 * each group in two ways, for two orders in which copies may have been written. Edge hashes are
 * summed for each pick. The first pick with a sum of 0, which is taken to mean closed, is
 * returned.
 */
#include <engines/collision/core/copies.h>

#include <engines/collision/core/Grouped.h>

#include <algorithm>

namespace collision
{
namespace
{

using Entry = std::array<std::uint32_t, 3>; // the higher corners, and the triangle

Grouped<Entry> GroupByLowestCorner(std::span<const Corners> corners, std::size_t pointCount)
{
    return {pointCount,
            [&](const auto& add)
            {
                for (std::uint32_t triangle = 0; triangle < corners.size(); ++triangle)
                {
                    Corners sorted = corners[triangle];
                    std::ranges::sort(sorted);
                    // A triangle that uses a corner twice has no area and is left out of both
                    // picks.
                    if (sorted[0] != sorted[1] && sorted[1] != sorted[2])
                        add(sorted[0], {sorted[1], sorted[2], triangle});
                }
            }};
}

/// Triangles that are to be left out, and what tells whether they are closed.
struct Choice
{
    void Add(const Corners& corners, std::uint32_t triangle)
    {
        triangles.push_back(triangle);
        const auto& [a, b, c] = corners;
        edges += HashEdge(a, b) + HashEdge(b, c) + HashEdge(c, a);
    }

    std::vector<std::uint32_t> triangles;
    std::uint64_t edges = 0;
};

} // namespace

std::vector<std::uint32_t> FindCopies(std::span<const Corners> corners, std::size_t pointCount)
{
    Grouped<Entry> byLowestCorner = GroupByLowestCorner(corners, pointCount);
    Choice everySecond; // where copies follow each triangle, or each solid
    Choice secondHalf;  // where they follow the whole
    for (std::size_t point = 0; point < pointCount; ++point)
    {
        const std::span<Entry> entries = byLowestCorner[point];
        // Entries compare by the two higher corners and then by triangle, so copies lie side by
        // side in the order of the mesh.
        std::ranges::sort(entries);
        for (auto first = entries.begin(); first != entries.end();)
        {
            const auto last =
                std::find_if(first,
                             entries.end(),
                             [&](const Entry& entry) { return entry[0] != (*first)[0] || entry[1] != (*first)[1]; });
            const auto count = last - first;
            for (auto entry = first; entry != last; ++entry)
            {
                const std::uint32_t triangle = (*entry)[2];
                // Of triangles 3, 4, 10 and 11 at the same corners, everySecond takes 4 and 11,
                // secondHalf 10 and 11.
                if ((entry - first) % 2 != 0)
                    everySecond.Add(corners[triangle], triangle);
                if (entry - first >= count / 2)
                    secondHalf.Add(corners[triangle], triangle);
            }
            first = last;
        }
    }
    // If both picks are closed, everySecond wins. In a mesh without copies it is empty with a sum
    // of 0, so nothing is returned.
    for (Choice* const choice : {&everySecond, &secondHalf})
        if (choice->edges == 0)
            return std::move(choice->triangles);
    return {};
}

} // namespace collision
