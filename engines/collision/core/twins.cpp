/*
 * Finds triangles that lie on the same three points with opposite ways round, and joins such pairs
 * into sheets whose first triangles agree on a side. FindTwins groups triangles by their corners
 * and pairs them within each piece. FindTwinSheets puts the edges of the pairs' first triangles
 * into one sorted list and goes through it three times: for neighbours, for groups and for rims.
 * Edges with exactly two uses lead from one pair to the next within a sheet, while the others
 * become its rims. A pair is known by its index in the list of twins, so that list must keep its
 * order throughout.
 */
#include <engines/collision/core/twins.h>

#include <engines/collision/core/Grouped.h>
#include <engines/collision/core/JoinedSets.h>

#include <algorithm>
#include <map>
#include <utility>

namespace collision
{
namespace
{

constexpr std::uint32_t NoNeighbour = ~std::uint32_t{0};

/// An edge of the first of two twins.
struct EdgeUse
{
    // The lower point number is in the upper 32 bits and the higher one in the lower bits, so both
    // directions give the same key: 3 to 7 and 7 to 3 are both 3 << 32 | 7.
    std::uint64_t edge;
    // An index in the list of twins, not the number of a triangle.
    std::uint32_t twins;
    int way; ///< 1 from the lower point to the higher one, else -1
};

std::vector<EdgeUse> CollectEdges(std::span<const Twins> twins, std::span<const Corners> corners)
{
    std::vector<EdgeUse> uses;
    uses.reserve(3 * twins.size());
    for (std::uint32_t i = 0; i < twins.size(); ++i)
        for (std::size_t corner = 0; corner < 3; ++corner)
        {
            const std::uint32_t from = corners[twins[i].triangles[0]][corner];
            const std::uint32_t to = corners[twins[i].triangles[0]][(corner + 1) % 3];
            uses.push_back({std::uint64_t{std::min(from, to)} << 32 | std::max(from, to), i, from < to ? 1 : -1});
        }
    // Brings all uses of an edge together, which ForEachEdge relies on.
    std::ranges::sort(uses, {}, [](const EdgeUse& use) { return std::pair(use.edge, use.twins); });
    return uses;
}

// Hands over runs of equal edges. The uses must be sorted, or one edge would come in several parts
// and its number of uses would be wrong.
void ForEachEdge(std::span<const EdgeUse> uses, const auto& look)
{
    for (auto first = uses.begin(); first != uses.end();)
    {
        const auto last = std::find_if(first, uses.end(), [&](const EdgeUse& use) { return use.edge != first->edge; });
        look(std::span(first, last));
        first = last;
    }
}

struct Neighbour
{
    std::uint32_t twins = NoNeighbour;
    bool facesSameWay = false;
};
using Neighbours = std::array<Neighbour, 3>;

std::vector<Neighbours> FindNeighbours(std::span<const EdgeUse> uses, std::size_t count)
{
    std::vector<Neighbours> neighbours(count);
    ForEachEdge(uses,
                [&](std::span<const EdgeUse> edge)
                {
                    // At a single use the sheet ends, and with three or more there is no telling
                    // which two continue each other.
                    if (edge.size() != 2)
                        return;
                    // Triangles that face the same way pass their common edge in opposite
                    // directions, so 1 and -1 agree, while 1 and 1 don't.
                    const bool facesSameWay = edge[0].way != edge[1].way;
                    // Each takes the other as neighbour in its first free slot. There is one left,
                    // because a triangle has three edges and each of them adds one neighbour at
                    // most.
                    for (std::size_t i = 0; i < 2; ++i)
                        *std::ranges::find(neighbours[edge[i].twins], NoNeighbour, &Neighbour::twins) = {
                            edge[1 - i].twins, facesSameWay};
                });
    return neighbours;
}

using Entry = std::array<std::uint32_t, 3>; ///< the higher corners of a triangle, and its number

/// @param entries all in one place
void AddTwins(std::span<Entry> entries, std::span<const Corners> corners, std::span<const std::uint32_t> pieceOf,
              std::vector<Twins>& twins)
{
    const auto getPiece = [&](const Entry& entry) { return pieceOf[entry[2]]; };
    // The entries arrive in ascending order of triangle numbers, and a stable sort keeps that
    // within a piece. So the last triangle written to each side below is the one with the highest
    // number.
    std::ranges::stable_sort(entries, {}, getPiece);
    for (auto next = entries.begin(); next != entries.end();)
    {
        const std::uint32_t piece = getPiece(*next);
        std::array<std::uint32_t, 2> counts{}; // that face one way, and the other
        Twins found;
        for (; next != entries.end() && getPiece(*next) == piece; ++next)
        {
            const std::size_t side = GetWayRound(corners[(*next)[2]]) > 0 ? 0 : 1;
            found.triangles[side] = (*next)[2];
            ++counts[side];
        }
        // Three that face one way and two the other make 2 pairs, of which only one is named by
        // its triangles. With none on one side this is 0, and nothing is added.
        found.count = std::min(counts[0], counts[1]);
        if (found.count != 0)
            twins.push_back(found);
    }
}

/// Whether each edge is passed as often one way as the other.
bool IsClosed(const std::vector<Rim>& rims)
{
    // The key is made of coordinates rather than point numbers, so that rims between different
    // points in the same places can cancel out.
    std::map<std::array<double, 6>, int> sums;
    for (const Rim& rim : rims)
        sums[{rim.from.x, rim.from.y, rim.from.z, rim.to.x, rim.to.y, rim.to.z}] += rim.passes;
    return std::ranges::all_of(sums, [](const auto& sum) { return sum.second == 0; });
}

} // namespace

std::vector<Twins> FindTwins(std::span<const Corners> corners, std::span<const std::uint32_t> pieceOf,
                             std::size_t pointCount)
{
    Grouped<Entry> byLowestCorner(pointCount,
                                  [&](const auto& add)
                                  {
                                      for (std::uint32_t triangle = 0; triangle < corners.size(); ++triangle)
                                      {
                                          const auto [a, b, c] = corners[triangle];
                                          const std::uint32_t low = std::min({a, b, c});
                                          const std::uint32_t high = std::max({a, b, c});
                                          // Taking the lowest and the highest out of all three by
                                          // exclusive or leaves the remaining one: 7, 3, 5 gives 7
                                          // ^ 3 ^ 5 ^ 3 ^ 7 = 5. With 4, 4, 9 it is 4 again, equal
                                          // to the lowest, and the triangle is left out.
                                          const std::uint32_t middle = a ^ b ^ c ^ low ^ high;
                                          if (low != middle && middle != high)
                                              add(low, {middle, high, triangle});
                                      }
                                  });
    std::vector<Twins> twins;
    for (std::size_t point = 0; point < pointCount; ++point)
    {
        const std::span<Entry> entries = byLowestCorner[point];
        if (entries.size() < 2)
            continue;
        // Orders by middle corner, higher corner and then number, so triangles with the same
        // corners follow each other.
        std::ranges::sort(entries);
        for (auto first = entries.begin(); first != entries.end();)
        {
            const auto last =
                std::find_if(first,
                             entries.end(),
                             [&](const Entry& entry) { return entry[0] != (*first)[0] || entry[1] != (*first)[1]; });
            if (last - first > 1)
                AddTwins({first, last}, corners, pieceOf, twins);
            first = last;
        }
    }
    return twins;
}

std::vector<TwinSheet> FindTwinSheets(std::vector<Twins> twins, std::span<const Corners> corners,
                                      std::span<const cadcam::vxTPoint3d<float>> points)
{
    const std::vector<EdgeUse> uses = CollectEdges(twins, corners);
    const std::vector<Neighbours> neighbours = FindNeighbours(uses, twins.size());
    // Groups reach further than sheets: they are joined over each shared edge, however many
    // triangles use it.
    JoinedSets groups(twins.size());
    ForEachEdge(uses,
                [&](std::span<const EdgeUse> edge)
                {
                    for (const EdgeUse& use : edge)
                        groups.Join(edge[0].twins, use.twins);
                });

    std::vector<TwinSheet> sheets;
    std::vector<std::uint32_t> sheetOf(twins.size(), NoNeighbour);
    std::vector<bool> isTurned(twins.size());
    std::vector<std::uint32_t> members;
    for (std::uint32_t start = 0; start < twins.size(); ++start)
    {
        if (sheetOf[start] != NoNeighbour)
            continue;
        const auto number = static_cast<std::uint32_t>(sheets.size());
        TwinSheet& sheet = sheets.emplace_back();
        sheet.group = groups.Find(start);
        sheetOf[start] = number;
        members.assign(1, start);
        // The list grows while it is worked through, so this goes by index until no neighbour is
        // left to add.
        for (std::size_t next = 0; next < members.size(); ++next)
        {
            const std::uint32_t member = members[next];
            for (const auto& [neighbour, facesSameWay] : neighbours[member])
            {
                if (neighbour == NoNeighbour)
                    continue;
                // A neighbour that faces the same way is turned just as the member is, and
                // otherwise the opposite way: an unturned member with a neighbour facing the other
                // way gives false == false, so that one is turned. If a second path to the same
                // neighbour demands the opposite, as on a Möbius strip, the sheet has no two
                // sides.
                const bool mustTurn = isTurned[member] == facesSameWay;
                if (sheetOf[neighbour] == NoNeighbour)
                {
                    sheetOf[neighbour] = number;
                    isTurned[neighbour] = mustTurn;
                    members.push_back(neighbour);
                }
                else if (isTurned[neighbour] != mustTurn)
                    sheet.hasTwoSides = false;
            }
            sheet.twins.push_back(twins[member]);
            if (isTurned[member])
                std::swap(sheet.twins.back().triangles[0], sheet.twins.back().triangles[1]);
            // Compared after the turn, so it counts the triangles that are first in the sheet, not
            // those that FindTwins put first.
            sheet.earlier += sheet.twins.back().triangles[0] < sheet.twins.back().triangles[1] ? 1 : 0;
        }
    }
    ForEachEdge(uses,
                [&](std::span<const EdgeUse> edge)
                {
                    if (edge.size() == 2)
                        return;
                    // Rims run from the lower point number to the higher one, and only the sign
                    // tells the direction. Turning a member therefore negates it.
                    for (const auto& [ends, member, way] : edge)
                        sheets[sheetOf[member]].rims.push_back({Vector(points[ends >> 32]),
                                                                Vector(points[static_cast<std::uint32_t>(ends)]),
                                                                isTurned[member] ? -way : way});
                });
    for (std::uint32_t number = 0; number < sheets.size(); ++number)
        if (TwinSheet& sheet = sheets[number]; sheet.hasTwoSides && sheet.twins.size() > 1 && IsClosed(sheet.rims))
        {
            // Group numbers so far come from sets over the twins, and adding twins.size() keeps
            // clear of those indices. The sheet then stands alone and can be a solid without its
            // former neighbours, whose own rims stay as they are.
            sheet.group = static_cast<std::uint32_t>(twins.size()) + number;
            sheet.rims.clear();
        }
    return sheets;
}

} // namespace collision
