/*
 * Reduces the triangles of a piece to one for each place, then finds out how the edges of chosen
 * members match. Triangles and edges are brought into an order in which equal ones lie side by
 * side, and are then handled run by run. The direction of an edge matters for rims, strays and
 * neighbours, but not for the test for even numbers. The flags from FindTurned go by position in
 * the list of members, so FindRims needs the same list along with them.
 */
#include <engines/collision/core/DoubtfulPiece.h>

#include <engines/collision/core/Grouped.h>
#include <engines/collision/core/hashes.h>

#include <algorithm>
#include <numeric>
#include <utility>

namespace collision
{

// Both spans are only referred to, so the arrays behind them have to outlive this object. Lists of
// members for the other methods must hold triangles of this piece, as its highest rank sets the
// size of their tables.
DoubtfulPiece::DoubtfulPiece(std::span<const Corners> corners, std::span<const std::uint32_t> ranks,
                             std::span<const std::uint32_t> triangles)
    : m_corners(corners), m_ranks(ranks)
{
    for (const std::uint32_t triangle : triangles)
        for (const std::uint32_t corner : corners[triangle])
            m_pointCount = std::max<std::size_t>(m_pointCount, ranks[corner] + 1);

    using Entry = std::array<std::uint32_t, 3>; // the higher corners, and the triangle
    // Grouped calls this function twice, first to count and then to fill, so both runs have to add
    // the same items.
    Grouped<Entry> byLowestCorner(m_pointCount,
                                  [&](const auto& add)
                                  {
                                      for (const std::uint32_t triangle : triangles)
                                      {
                                          Corners sorted = corners[triangle];
                                          std::ranges::sort(sorted);
                                          // Sorting has put equal corners side by side, so two
                                          // comparisons are enough. A triangle with a repeated
                                          // corner never becomes a member.
                                          if (sorted[0] != sorted[1] && sorted[1] != sorted[2])
                                              add(ranks[sorted[0]], {sorted[1], sorted[2], triangle});
                                      }
                                  });
    m_members.reserve(triangles.size());
    for (std::size_t point = 0; point < m_pointCount; ++point)
    {
        const std::span<Entry> entries = byLowestCorner[point];
        std::ranges::sort(entries);
        for (auto first = entries.begin(); first != entries.end();)
        {
            // The group already fixes the lowest corner, so the same two higher ones mean the same
            // place.
            const auto isElsewhere = [&](const Entry& entry)
            { return entry[0] != (*first)[0] || entry[1] != (*first)[1]; };
            const auto last = std::find_if(first, entries.end(), isElsewhere);
            int sum = 0;
            for (const Entry& entry : std::span(first, last))
                sum += GetWayRound(corners[entry[2]]);
            // Ways round of 1, -1 and -1 add up to -1: the second triangle is kept, and is a
            // single, too. With 1 and -1 the sum is 0, so the first one is kept, as a member only.
            // There is always one to keep, since a sum other than 0 needs a term with its sign.
            const auto isKept = [&](const Entry& entry) { return GetWayRound(corners[entry[2]]) * sum >= 0; };
            const std::uint32_t kept = (*std::find_if(first, last, isKept))[2];
            m_members.push_back(kept);
            if (sum != 0)
                m_singles.push_back(kept);
            first = last;
        }
    }
}

template <class Look>
void DoubtfulPiece::ForEachUnevenEdge(std::span<const std::uint32_t> members, const std::vector<bool>& areTurned,
                                      const Look& look) const
{
    const auto forEachPass = [&](const auto& visit)
    {
        for (std::size_t i = 0; i < members.size(); ++i)
            for (std::size_t corner = 0; corner < 3; ++corner)
            {
                const std::uint32_t from = m_corners[members[i]][corner];
                const std::uint32_t to = m_corners[members[i]][(corner + 1) % 3];
                // The flags are found by the position in the list, not by the number of the
                // triangle.
                if (!areTurned.empty() && areTurned[i])
                    visit(to, from, members[i]);
                else
                    visit(from, to, members[i]);
            }
    };
    // Passes in opposite directions cancel out here if their hashes are opposite numbers, and
    // unsigned sums may wrap round without harm to that. Points left with 0 are skipped in the
    // second round, which spares their edges the sorting.
    std::vector<std::uint64_t> sums(m_pointCount); // of the edges that go up from each point
    forEachPass([&](std::uint32_t from, std::uint32_t to, std::uint32_t)
                { sums[m_ranks[std::min(from, to)]] += HashEdge(from, to); });
    std::vector<Pass> passes;
    forEachPass(
        [&](std::uint32_t from, std::uint32_t to, std::uint32_t member)
        {
            if (const std::uint32_t low = std::min(from, to); sums[m_ranks[low]] != 0)
                passes.push_back({low, std::max(from, to), member, from < to ? 1 : -1});
        });
    const auto getEdge = [](const Pass& pass) { return std::uint64_t{pass.low} << 32 | pass.high; };
    std::ranges::sort(passes, {}, getEdge);
    for (auto begin = passes.begin(); begin != passes.end();)
    {
        const auto end =
            std::find_if(begin, passes.end(), [&](const Pass& pass) { return getEdge(pass) != getEdge(*begin); });
        // Edges that do match may share the low point with one that doesn't, so each is counted by
        // itself: passes of 1, 1 and -1 leave 1 and are reported, while 1 and -1 are not.
        const int sum = std::accumulate(begin, end, 0, [](int before, const Pass& pass) { return before + pass.way; });
        if (sum != 0)
            look(std::span<const Pass>(begin, end), sum);
        begin = end;
    }
}

std::vector<Rim> DoubtfulPiece::FindRims(std::span<const std::uint32_t> members,
                                         std::span<const cadcam::vxTPoint3d<float>> points,
                                         const std::vector<bool>& areTurned) const
{
    std::vector<Rim> rims;
    ForEachUnevenEdge(
        members,
        areTurned,
        [&](std::span<const Pass> passes, int sum)
        {
            // There is one rim for each edge, however uneven it is. The sign of the sum tells the
            // direction: -2 means two more passes from the high point to the low one.
            rims.push_back(
                {Vector(points[passes[0].low]), Vector(points[passes[0].high]), sum, {passes[0].low, passes[0].high}});
        });
    return rims;
}

std::vector<std::uint32_t> DoubtfulPiece::FindStrays(std::span<const std::uint32_t> members) const
{
    std::vector<std::uint32_t> loose; // once for each edge without a match
    ForEachUnevenEdge(members,
                      {},
                      [&](std::span<const Pass> passes, int sum)
                      {
                          for (const Pass& pass : passes)
                              if (pass.way * sum > 0)
                                  loose.push_back(pass.triangle);
                      });
    std::ranges::sort(loose);
    std::vector<std::uint32_t> strays;
    // A triangle has three edges, so it is in the list three times at most, and only then equals
    // the entry two places before. From 4, 7, 7, 7 comes 7, once.
    for (std::size_t i = 2; i < loose.size(); ++i)
        if (loose[i] == loose[i - 2])
            strays.push_back(loose[i]);
    return strays;
}

std::optional<std::vector<bool>> DoubtfulPiece::FindTurned(std::span<const std::uint32_t> members) const
{
    const std::vector<Neighbours> neighbours = FindNeighbours(members);
    enum Side : char
    {
        Unknown,
        Kept,
        Turned
    };
    std::vector<Side> sides(neighbours.size(), Unknown);
    std::vector<bool> areTurned(members.size());
    std::vector<std::uint32_t> sheet; // what hangs together by edges that only two members have
    for (std::uint32_t start = 0; start < sides.size(); ++start)
    {
        if (sides[start] != Unknown)
            continue;
        sides[start] = Kept;
        sheet.assign(1, start);
        // The sheet grows during this loop, so it is walked by index: push_back may invalidate
        // iterators.
        for (std::size_t next = 0; next < sheet.size(); ++next)
        {
            const std::uint32_t member = sheet[next];
            for (const auto& [neighbour, facesSameWay] :
                 std::span(neighbours[member].all).first(neighbours[member].count))
            {
                // The neighbour gets the side of the member if both face the same way, else the
                // other one. For a turned member and a neighbour that faces differently, both
                // comparisons are false, hence equal, and the neighbour is Kept.
                const Side side = facesSameWay == (sides[member] == Kept) ? Kept : Turned;
                if (sides[neighbour] == Unknown)
                {
                    sides[neighbour] = side;
                    sheet.push_back(neighbour);
                }
                else if (sides[neighbour] != side)
                    return {}; // a surface with one side only
            }
        }
        const auto isTurned = [&](std::uint32_t member) { return sides[member] == Turned; };
        const auto turnedCount = static_cast<std::size_t>(std::ranges::count_if(sheet, isTurned));
        // Which side is called Kept depends only on the start, so the smaller group is the one to
        // turn. If 3 of 5 are Turned, the 2 that are Kept get the flag. In a tie the start stays
        // as it is.
        const Side lesser = 2 * turnedCount > sheet.size() ? Kept : Turned; // most are right
        for (const std::uint32_t member : sheet)
            areTurned[member] = sides[member] == lesser;
    }
    return areTurned;
}

bool DoubtfulPiece::AreEven(std::span<const std::uint32_t> members) const
{
    std::vector<std::uint64_t> sums(m_pointCount); // of the edges that go up from each point
    for (const std::uint32_t member : members)
        for (std::size_t corner = 0; corner < 3; ++corner)
        {
            const auto [low, high] = std::minmax(m_corners[member][corner], m_corners[member][(corner + 1) % 3]);
            // The lower point always comes first, so the hash is the same both ways, and ^ removes
            // it at every second use. Two passes in the same direction are even here, but uneven
            // for FindRims.
            sums[m_ranks[low]] ^= HashEdge(low, high);
        }
    return std::ranges::all_of(sums, [](std::uint64_t sum) { return sum == 0; });
}

std::vector<DoubtfulPiece::Neighbours> DoubtfulPiece::FindNeighbours(std::span<const std::uint32_t> members) const
{
    struct EdgeUse
    {
        std::uint32_t high;
        std::uint32_t member;
        bool isUpwards;
    };
    Grouped<EdgeUse> byLowPoint(m_pointCount,
                                [&](const auto& add)
                                {
                                    for (std::uint32_t member = 0; member < members.size(); ++member)
                                        for (std::size_t corner = 0; corner < 3; ++corner)
                                        {
                                            const std::uint32_t from = m_corners[members[member]][corner];
                                            const std::uint32_t to = m_corners[members[member]][(corner + 1) % 3];
                                            add(m_ranks[std::min(from, to)], {std::max(from, to), member, from < to});
                                        }
                                });
    std::vector<Neighbours> neighbours(members.size());
    for (std::size_t point = 0; point < m_pointCount; ++point)
    {
        const std::span<EdgeUse> uses = byLowPoint[point];
        std::ranges::sort(uses, {}, &EdgeUse::high);
        for (auto first = uses.begin(); first != uses.end();)
        {
            const auto last =
                std::find_if(first, uses.end(), [&](const EdgeUse& use) { return use.high != first->high; });
            // Edges with one member or more than two connect nothing, so a sheet in FindTurned
            // ends there, and each sheet is turned by its own majority.
            if (last - first == 2)
            {
                // Neighbours that face the same way pass their common edge in opposite directions.
                const bool facesSameWay = first[0].isUpwards != first[1].isUpwards;
                for (const auto& [use, other] : {std::pair(first[0], first[1]), std::pair(first[1], first[0])})
                {
                    Neighbours& own = neighbours[use.member];
                    // Each of the three edges of a member adds one neighbour at most, so the array
                    // can't overflow.
                    own.all[own.count++] = {other.member, facesSameWay};
                }
            }
            first = last;
        }
    }
    return neighbours;
}

} // namespace collision
