#include <engines/collision/core/DoubtfulPiece.h>

#include <engines/collision/core/Grouped.h>
#include <engines/collision/core/hashes.h>

#include <algorithm>
#include <numeric>

namespace collision
{

DoubtfulPiece::DoubtfulPiece(std::span<const Corners> corners, std::span<const std::uint32_t> ranks,
                             std::span<const std::uint32_t> triangles)
    : m_corners(corners), m_ranks(ranks)
{
    for (const std::uint32_t triangle : triangles)
        for (const std::uint32_t corner : corners[triangle])
            m_pointCount = std::max<std::size_t>(m_pointCount, ranks[corner] + 1);

    using Entry = std::array<std::uint32_t, 3>; // the higher corners, and the triangle
    Grouped<Entry> byLowestCorner(m_pointCount,
                                  [&](const auto& add)
                                  {
                                      for (const std::uint32_t triangle : triangles)
                                      {
                                          Corners sorted = corners[triangle];
                                          std::ranges::sort(sorted);
                                          if (sorted[0] != sorted[1] && sorted[1] != sorted[2])
                                              add(ranks[sorted[0]], {sorted[1], sorted[2], triangle});
                                      }
                                  });
    m_members.reserve(triangles.size());
    for (std::size_t point = 0; point < m_pointCount; ++point)
    {
        const std::span<Entry> entries = byLowestCorner[point];
        std::ranges::sort(entries);
        for (std::size_t i = 0; i < entries.size(); ++i)
            if (i == 0 || entries[i][0] != entries[i - 1][0] || entries[i][1] != entries[i - 1][1])
                m_members.push_back(entries[i][2]);
    }
}

template <class Look>
void DoubtfulPiece::ForEachUnevenEdge(std::span<const std::uint32_t> members, const Look& look) const
{
    const auto forEachPass = [&](const auto& visit)
    {
        for (const std::uint32_t member : members)
            for (std::size_t corner = 0; corner < 3; ++corner)
                visit(m_corners[member][corner], m_corners[member][(corner + 1) % 3], member);
    };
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
        const int sum = std::accumulate(begin, end, 0, [](int before, const Pass& pass) { return before + pass.way; });
        if (sum != 0)
            look(std::span<const Pass>(begin, end), sum);
        begin = end;
    }
}

std::vector<Rim> DoubtfulPiece::FindRims(std::span<const std::uint32_t> members,
                                         std::span<const cadcam::vxTPoint3d<float>> points) const
{
    std::vector<Rim> rims;
    ForEachUnevenEdge(members,
                      [&](std::span<const Pass> passes, int sum)
                      { rims.push_back({Vector(points[passes[0].low]), Vector(points[passes[0].high]), sum}); });
    return rims;
}

std::vector<std::uint32_t> DoubtfulPiece::FindStrays() const
{
    std::vector<std::uint32_t> loose; // once for each edge without a match
    ForEachUnevenEdge(m_members,
                      [&](std::span<const Pass> passes, int sum)
                      {
                          for (const Pass& pass : passes)
                              if (pass.way * sum > 0)
                                  loose.push_back(pass.triangle);
                      });
    std::ranges::sort(loose);
    std::vector<std::uint32_t> strays;
    for (std::size_t i = 2; i < loose.size(); ++i)
        if (loose[i] == loose[i - 2])
            strays.push_back(loose[i]);
    return strays;
}

std::vector<bool> DoubtfulPiece::FindTurns() const
{
    const std::vector<Neighbours> neighbours = FindNeighbours();
    enum Side : char
    {
        Unknown,
        Kept,
        Turned
    };
    std::vector<Side> sides(neighbours.size(), Unknown);
    std::vector<std::uint32_t> waiting;
    for (std::uint32_t start = 0; start < sides.size(); ++start)
    {
        if (sides[start] != Unknown)
            continue;
        sides[start] = Kept;
        waiting.push_back(start);
        while (!waiting.empty())
        {
            const std::uint32_t member = waiting.back();
            waiting.pop_back();
            for (const auto& [neighbour, facesSameWay] : neighbours[member])
            {
                const Side side = facesSameWay == (sides[member] == Kept) ? Kept : Turned;
                if (sides[neighbour] == Unknown)
                {
                    sides[neighbour] = side;
                    waiting.push_back(neighbour);
                }
                else if (sides[neighbour] != side)
                    return {}; // a surface with one side only
            }
        }
    }
    std::vector<bool> turns;
    for (const Side side : sides)
        turns.push_back(side == Turned);
    return turns;
}

std::vector<DoubtfulPiece::Neighbours> DoubtfulPiece::FindNeighbours() const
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
                                    for (std::uint32_t member = 0; member < m_members.size(); ++member)
                                        for (std::size_t corner = 0; corner < 3; ++corner)
                                        {
                                            const std::uint32_t from = m_corners[m_members[member]][corner];
                                            const std::uint32_t to = m_corners[m_members[member]][(corner + 1) % 3];
                                            add(m_ranks[std::min(from, to)], {std::max(from, to), member, from < to});
                                        }
                                });
    std::vector<Neighbours> neighbours(m_members.size());
    std::vector<std::uint8_t> counts(m_members.size());
    for (std::size_t point = 0; point < m_pointCount; ++point)
    {
        const std::span<EdgeUse> uses = byLowPoint[point];
        std::ranges::sort(uses, {}, &EdgeUse::high);
        for (std::size_t i = 0; i < uses.size(); i += 2)
        {
            const bool isPair = i + 1 < uses.size() && uses[i].high == uses[i + 1].high &&
                                (i + 2 == uses.size() || uses[i + 2].high != uses[i].high);
            if (!isPair)
                return {};
            const EdgeUse& first = uses[i];
            const EdgeUse& second = uses[i + 1];
            const bool facesSameWay = first.isUpwards != second.isUpwards;
            neighbours[first.member][counts[first.member]++] = {second.member, facesSameWay};
            neighbours[second.member][counts[second.member]++] = {first.member, facesSameWay};
        }
    }
    return neighbours;
}

} // namespace collision
