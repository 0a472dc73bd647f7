#include <engines/collision/core/drawnsolids.h>

#include <engines/collision/core/DividedEdges.h>
#include <engines/collision/core/Moments.h>
#include <engines/collision/core/rims.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <map>
#include <numeric>
#include <utility>

namespace collision
{
namespace
{

constexpr std::size_t MostRounds = 8;

/// The same for all triangles with these corners, whichever way they face.
std::uint64_t HashPlace(const Corners& corners) noexcept
{
    return Mix(Mix(corners[0]) + Mix(corners[1]) + Mix(corners[2]));
}

/// Follows a drawing from its first triangle to the last.
class Drawing
{
public:
    Drawing(std::span<const std::uint32_t> members, std::span<const Corners> corners,
            std::span<const cadcam::vxTPoint3d<float>> points)
        : m_members(members),
          m_corners(corners),
          m_points(points),
          m_originals(members.size()),
          m_haveCopy(members.size()),
          m_haveOtherSide(members.size()),
          m_isLeftOut(members.size())
    {
        std::iota(m_originals.begin(), m_originals.end(), std::uint32_t{0});
        m_found.solidOf.resize(members.size(), DrawnSolids::None);
        m_found.isCopy.resize(members.size());
    }

    [[nodiscard]] DrawnSolids Follow()
    {
        m_waiting.resize(m_members.size());
        std::iota(m_waiting.begin(), m_waiting.end(), std::uint32_t{0});
        FollowWaiting();
        // What has found its other side in one round shows its divided edges in the next one.
        for (std::size_t round = 0, before = 0; round < MostRounds && m_waiting.size() != before; ++round)
        {
            before = m_waiting.size();
            m_divided = FindDividedEdges();
            if (!m_divided.IsEmpty())
                FollowWaiting();
        }
        if (LeaveOutRepeated())
            FollowWaiting();
        if (!IsLeftDrawnAgain())
        {
            MarkCopies();
            JoinSides();
            if (AreSolids())
                return std::move(m_found);
        }
        return {std::vector(m_members.size(), DrawnSolids::None), std::vector<bool>(m_members.size()), {}, false};
    }

private:
    void FollowWaiting()
    {
        const std::vector<std::uint32_t> members = std::exchange(m_waiting, {});
        m_sums.assign(1, 0);
        Moments moments(members.size());
        moments.FindOrAdd(m_sums);
        for (const std::uint32_t member : members)
        {
            m_waiting.push_back(member);
            std::uint64_t sum = m_sums.back();
            for (const Edge& edge : GetEdges(GetCorners(member)))
                sum ^= m_divided.Hash(edge); // twice is the same as never
            m_sums.push_back(sum);
            while (Close(moments))
                ;
        }
    }

    /// Single triangles may stand twice in a solid, by mistake.
    /// @returns whether any do
    bool LeaveOutRepeated()
    {
        std::vector<std::pair<std::uint64_t, std::uint32_t>> sides;
        sides.reserve(m_waiting.size());
        for (const std::uint32_t member : m_waiting)
            sides.emplace_back(HashPlace(GetCorners(member)) + (GetWayRound(GetCorners(member)) > 0 ? 1 : 0), member);
        std::ranges::sort(sides);
        for (std::size_t i = 1; i < sides.size(); ++i)
            if (sides[i].first == sides[i - 1].first)
            {
                m_originals[sides[i].second] = sides[i - 1].second;
                m_isLeftOut[sides[i].second] = true;
            }
        return std::erase_if(m_waiting, [&](std::uint32_t member) { return m_isLeftOut[member]; }) != 0;
    }

    /// Looks for a run of triangles that has just become closed.
    /// @returns whether it has gone, or half of it
    bool Close(Moments& moments)
    {
        const std::uint32_t start = moments.FindOrAdd(m_sums);
        if (start + 1 == m_sums.size())
            return false;
        const std::span<const std::uint32_t> run = std::span(m_waiting).subspan(start);
        if (IsEcho(run) || IsFlat(run))
        {
            DropSecondHalf(start);
            return true;
        }
        const auto copied = std::ranges::count_if(run, [&](std::uint32_t member) { return m_haveCopy[member]; });
        const bool areAllAlike = copied == 0 || copied == std::ranges::ssize(run);
        if (areAllAlike && !HasWalls(run))
        {
            TakeSolid(start);
            return true;
        }
        const bool mayCopiesFollow = 2 * copied > std::ranges::ssize(run) && !m_haveCopy[run.back()];
        if (!mayCopiesFollow)
            moments.Replace(m_sums);
        return false;
    }

    [[nodiscard]] DividedEdges FindDividedEdges() const
    {
        std::vector<Edge> edges;
        for (const std::uint32_t member : m_waiting)
            for (const Edge& edge : GetEdges(GetCorners(member)))
                edges.push_back(edge);
        std::ranges::sort(edges);
        std::vector<Edge> lone;
        for (auto first = edges.begin(); first != edges.end();)
        {
            const auto last = std::find_if(first, edges.end(), [&](const Edge& edge) { return edge != *first; });
            if ((last - first) % 2 != 0)
                lone.push_back(*first);
            first = last;
        }
        const auto again = std::ranges::unique(edges);
        edges.erase(again.begin(), again.end());
        return {edges, lone, m_points};
    }

    /// Whether the second half lies where the first one does.
    [[nodiscard]] bool IsEcho(std::span<const std::uint32_t> run) const
    {
        std::uint64_t sum = 0;
        for (std::size_t i = 0; i < run.size(); ++i)
            sum += (i < run.size() / 2 ? 1 : -std::uint64_t{1}) * HashPlace(GetCorners(run[i]));
        return sum == 0;
    }

    /// Whether several triangles lie in the same place. Then there are walls within, or solids were drawn in no order.
    [[nodiscard]] bool HasWalls(std::span<const std::uint32_t> run) const
    {
        std::vector<std::uint64_t> places;
        places.reserve(run.size());
        for (const std::uint32_t member : run)
            places.push_back(HashPlace(GetCorners(member)));
        std::ranges::sort(places);
        return std::ranges::adjacent_find(places) != places.end();
    }

    [[nodiscard]] Triangle GetTriangle(std::uint32_t member) const noexcept
    {
        const auto& [a, b, c] = GetCorners(member);
        return {m_points[a], m_points[b], m_points[c]};
    }

    [[nodiscard]] bool IsFlat(std::span<const std::uint32_t> run) const
    {
        Vector normal;
        double reach = 0;
        for (const std::uint32_t member : run)
        {
            const Triangle triangle = GetTriangle(member);
            if (const Vector own = GetNormal(triangle); GetSquaredLength(own) > GetSquaredLength(normal))
                normal = own;
            reach = std::max(reach, GetLength(Vector(triangle[0])));
        }
        const Vector base(GetTriangle(run[0])[0]);
        const double tolerance = FileRounding * reach * GetLength(normal);
        const auto isInPlane = [&](const auto& corner)
        { return std::abs(Dot(Vector(corner) - base, normal)) <= tolerance; };
        return std::ranges::all_of(
            run, [&](std::uint32_t member) { return std::ranges::all_of(GetTriangle(member), isInPlane); });
    }

    /// Whether a triangle does so that was drawn again, perhaps as a part of others in its plane.
    [[nodiscard]] bool FacesOtherWay(std::uint32_t member, std::span<const std::uint32_t> copies) const
    {
        const auto getPlace = [&](std::uint32_t each) { return HashPlace(GetCorners(each)); };
        const auto same = std::ranges::find(copies, getPlace(member), getPlace);
        const std::uint32_t copy = same == copies.end() ? copies.front() : *same;
        return Dot(GetNormal(GetTriangle(member)), GetNormal(GetTriangle(copy))) < 0;
    }

    void DropSecondHalf(std::uint32_t start)
    {
        const std::size_t half = (m_waiting.size() - start) / 2; // none of a sliver along a divided edge
        const std::span<const std::uint32_t> kept = std::span(m_waiting).subspan(start, half);
        const std::span<const std::uint32_t> copies = std::span(m_waiting).subspan(start + half);
        const bool areReversed = !kept.empty() && FacesOtherWay(kept.front(), copies);
        for (const std::uint32_t member : kept)
        {
            m_haveCopy[member] = true;
            m_haveOtherSide[member] = m_haveOtherSide[member] || areReversed;
        }
        for (std::size_t i = 0; i < copies.size(); ++i)
        {
            m_originals[copies[i]] = kept.empty() ? DrawnSolids::None : kept[std::min(i, kept.size() - 1)];
            m_isLeftOut[copies[i]] = areReversed;
        }
        m_waiting.resize(start + half);
        m_sums.resize(m_waiting.size() + 1);
    }

    void TakeSolid(std::uint32_t start)
    {
        const auto number = static_cast<std::uint32_t>(m_found.isTwoSided.size());
        bool isTwoSided = true;
        for (const std::uint32_t member : std::span(m_waiting).subspan(start))
        {
            m_found.solidOf[member] = number;
            isTwoSided = isTwoSided && m_haveOtherSide[member];
        }
        m_found.isTwoSided.push_back(isTwoSided);
        m_waiting.resize(start);
        m_sums.resize(start + 1);
    }

    /// All that is left may lie where solids do. A little was drawn twice by mistake, and is left out.
    /// @returns whether it is more: then it was chance that solids were found, not the order
    bool IsLeftDrawnAgain()
    {
        if (m_waiting.empty())
            return false;
        std::map<std::uint64_t, std::uint32_t> places;
        for (std::uint32_t member = 0; member < m_members.size(); ++member)
            if (m_found.solidOf[member] != DrawnSolids::None)
                places.emplace(HashPlace(GetCorners(member)), member);
        const auto find = [&](std::uint32_t member) { return places.find(HashPlace(GetCorners(member))); };
        if (std::ranges::any_of(m_waiting, [&](std::uint32_t member) { return find(member) == places.end(); }))
            return false;
        if (2 * m_waiting.size() >= places.size())
            return true;
        for (const std::uint32_t member : m_waiting)
        {
            m_originals[member] = find(member)->second;
            m_isLeftOut[member] = true;
        }
        return false;
    }

    /// They go with their solids. Those that face the same way are a solid of their own: one may fill a cavity.
    void MarkCopies()
    {
        std::vector<std::uint32_t> again(m_found.isTwoSided.size(), DrawnSolids::None);
        for (std::uint32_t member = 0; member < m_members.size(); ++member)
        {
            const std::uint32_t original = m_originals[member];
            if (original == member)
                continue;
            const std::uint32_t solid = original == DrawnSolids::None ? original : m_found.solidOf[original];
            if (solid == DrawnSolids::None || m_isLeftOut[member])
            {
                m_found.solidOf[member] = solid;
                m_found.isCopy[member] = solid != DrawnSolids::None || original == DrawnSolids::None;
                continue;
            }
            if (solid < again.size() && again[solid] == DrawnSolids::None)
            {
                again[solid] = static_cast<std::uint32_t>(m_found.isTwoSided.size());
                m_found.isTwoSided.push_back(m_found.isTwoSided[solid]);
            }
            m_found.solidOf[member] = solid < again.size() ? again[solid] : solid;
        }
    }

    /// Two solids that stand in the same place and face different ways are one.
    void JoinSides()
    {
        struct Places
        {
            std::uint64_t all = 0;
            std::uint64_t sides = 0; ///< the same for triangles that face the same way
        };
        std::vector<Places> places(m_found.isTwoSided.size());
        for (std::uint32_t member = 0; member < m_members.size(); ++member)
            if (const std::uint32_t solid = m_found.solidOf[member];
                solid != DrawnSolids::None && !m_found.isCopy[member])
            {
                const std::uint64_t hash = HashPlace(GetCorners(member));
                places[solid].all += hash;
                places[solid].sides += GetWayRound(GetCorners(member)) > 0 ? hash : 0;
            }
        std::multimap<std::uint64_t, std::uint32_t> single;
        std::vector<std::uint32_t> joined(places.size());
        for (std::uint32_t solid = 0; solid < places.size(); ++solid)
        {
            joined[solid] = solid;
            if (m_found.isTwoSided[solid])
                continue;
            const auto [first, last] = single.equal_range(places[solid].all);
            const auto other = std::find_if(
                first, last, [&](const auto& entry) { return places[entry.second].sides != places[solid].sides; });
            if (other == last)
            {
                single.emplace(places[solid].all, solid);
                continue;
            }
            joined[solid] = other->second;
            m_found.isTwoSided[other->second] = true;
            single.erase(other);
        }
        for (std::uint32_t member = 0; member < m_members.size(); ++member)
            if (std::uint32_t& solid = m_found.solidOf[member]; solid != DrawnSolids::None && joined[solid] != solid)
            {
                solid = joined[solid];
                m_found.isCopy[member] = true;
            }
    }

    /// In any order, some triangles look like solids. But where each edge is passed as often one way as the other,
    /// faults can only be in solids that were drawn from both sides, and all others have to be found as sound ones.
    [[nodiscard]] bool AreSolids()
    {
        std::uint64_t all = 0;
        std::uint64_t left = 0; // 0 when all that is left was drawn from both sides
        std::vector<std::uint64_t> solids(m_found.isTwoSided.size());
        std::vector<bool> haveCopies(solids.size());
        for (std::uint32_t member = 0; member < m_members.size(); ++member)
        {
            const Corners& corners = GetCorners(member);
            const auto& [a, b, c] = corners;
            const std::uint64_t edges = HashEdge(a, b) + HashEdge(b, c) + HashEdge(c, a);
            all += edges;
            const std::uint32_t solid = m_found.solidOf[member];
            if (m_found.isCopy[member])
            {
                if (solid != DrawnSolids::None)
                    haveCopies[solid] = true;
                continue;
            }
            if (solid == DrawnSolids::None)
                left += GetWayRound(corners) > 0 ? HashPlace(corners) : -HashPlace(corners);
            else if (!m_found.isTwoSided[solid])
                solids[solid] += edges;
        }
        const bool areSound = std::ranges::all_of(solids, [](std::uint64_t sum) { return sum == 0; });
        // A triangle that was left out may have belonged to another solid.
        for (std::size_t solid = 0; solid < solids.size(); ++solid)
            m_found.isUnclear = m_found.isUnclear || (solids[solid] != 0 && haveCopies[solid]);
        return all != 0 || (left == 0 && areSound);
    }

    [[nodiscard]] const Corners& GetCorners(std::uint32_t member) const noexcept
    {
        return m_corners[m_members[member]];
    }

    std::span<const std::uint32_t> m_members;
    std::span<const Corners> m_corners;
    std::span<const cadcam::vxTPoint3d<float>> m_points;
    DividedEdges m_divided;
    std::vector<std::uint32_t> m_waiting;    ///< members that belong to no solid yet
    std::vector<std::uint64_t> m_sums = {0}; ///< of edges up to each of them, and before the first
    std::vector<std::uint32_t> m_originals;  ///< for each member: itself, what it lies on, or None for slivers
    std::vector<bool> m_haveCopy;
    std::vector<bool> m_haveOtherSide;
    std::vector<bool> m_isLeftOut; ///< copies that count for nothing
    DrawnSolids m_found;
};

} // namespace

DrawnSolids FindDrawnSolids(std::span<const std::uint32_t> members, std::span<const Corners> corners,
                            std::span<const cadcam::vxTPoint3d<float>> points)
{
    return Drawing(members, corners, points).Follow();
}

} // namespace collision
