/*
 * Mends triangle shells by counting how often each edge is passed either way. A surplus one way is
 * a gap, CoverHoles makes patches from the gaps, and Surfaces weighs these against the area of
 * their shell before they are added. Other steps join near points, drop repeated triangles or turn
 * some round. Triangles go by number, which leads to their corners and to their shell in shellOf;
 * None there takes a triangle out of its shell. Equal edges or places are found by sorting them
 * under their lowest point.
 */
#include <engines/collision/core/mending.h>

#include <engines/collision/core/Grouped.h>

#include <misc/numbers/JoinedSets.h>

#include <algorithm>
#include <cmath>
#include <functional>
#include <span>
#include <utility>

namespace collision
{
namespace
{

/// Of the surface. Up to here holes are mistakes; the doors of housings are larger.
constexpr double LargestHoles = 0.02;

/// The same for all triangles in this place.
Corners Sort(Corners corners) noexcept
{
    // Works on a copy, so the triangle keeps its way round. (7, 3, 5) and (5, 3, 7) both give (3,
    // 5, 7); GetWayRound has to tell them apart.
    std::ranges::sort(corners);
    return corners;
}

/// Calls back with those that have the same key.
/// @param list gets a function, and calls it with the lowest point and the item for each of them. That happens twice.
template <class Item, class List, class GetKey, class Visit>
void ForEachEqual(std::size_t pointCount, const List& list, const GetKey& getKey, const Visit& visit)
{
    // Items are spread over their lowest point first, which leaves short lists to sort. The key
    // has to tell apart only what shares that point, so the high point is enough for edges.
    Grouped<Item> byPoint(pointCount, list);
    for (std::size_t point = 0; point < pointCount; ++point)
    {
        const std::span<Item> items = byPoint[point];
        std::ranges::stable_sort(items, {}, getKey);
        for (auto first = items.begin(); first != items.end();)
        {
            const auto last =
                std::find_if(first, items.end(), [&](const Item& item) { return getKey(item) != getKey(*first); });
            visit(std::span<const Item>(first, last));
            first = last;
        }
    }
}

/// An edge of a triangle.
struct Pass
{
    std::uint32_t low;
    std::uint32_t high;
    std::uint32_t member; ///< number of the triangle among those that are looked at
    int way;              ///< 1 from the low point to the high one, else -1
};

/// The points of all edges that aren't passed as often one way as the other.
std::vector<bool> FindRims(std::span<const std::uint32_t> triangles, const std::vector<Corners>& corners,
                           std::size_t pointCount)
{
    // Each pass adds the hash of its edge to both ends. Opposite passes cancel as long as
    // HashEdge(b, a) is the negative of HashEdge(a, b) modulo 2^64; that the sums wrap does no
    // harm. This needs no sorting.
    std::vector<std::uint64_t> sums(pointCount); // of the edges at each point
    for (const std::uint32_t triangle : triangles)
    {
        const auto& [a, b, c] = corners[triangle];
        const std::array<std::uint64_t, 3> edges = {HashEdge(a, b), HashEdge(b, c), HashEdge(c, a)};
        sums[a] += edges[2] + edges[0];
        sums[b] += edges[0] + edges[1];
        sums[c] += edges[1] + edges[2];
    }
    std::vector<bool> areOnRim;
    areOnRim.reserve(pointCount);
    for (const std::uint64_t sum : sums)
        areOnRim.push_back(sum != 0);
    return areOnRim;
}

/// Calls back with all passes along an edge, for each edge between the chosen points.
template <class Visit>
void ForEachEdge(std::span<const std::uint32_t> triangles, const std::vector<Corners>& corners,
                 const std::vector<bool>& areChosen, const Visit& visit)
{
    const auto list = [&](const auto& add)
    {
        for (std::uint32_t member = 0; member < triangles.size(); ++member)
            for (std::size_t i = 0; i < 3; ++i)
            {
                const std::uint32_t from = corners[triangles[member]][i];
                const std::uint32_t to = corners[triangles[member]][(i + 1) % 3];
                // An edge between two points on rims may itself be balanced, so visitors still
                // have to look at the ways.
                if (areChosen[from] && areChosen[to])
                    add(std::min(from, to), {std::min(from, to), std::max(from, to), member, from < to ? 1 : -1});
            }
    };
    ForEachEqual<Pass>(areChosen.size(), list, std::mem_fn(&Pass::high), visit);
}

/// Ways along edges that are passed more often the other way.
Gaps FindGaps(std::span<const std::uint32_t> triangles, const std::vector<Corners>& corners, std::size_t pointCount)
{
    Gaps gaps;
    // A surplus one way is what is missing the other way. With 3 to 8 passed twice and 8 to 3
    // once, the sum is 1 and one gap from 8 to 3 is added. Balanced edges add none.
    const auto look = [&](std::span<const Pass> edge)
    {
        int sum = 0;
        for (const Pass& pass : edge)
            sum += pass.way;
        for (int i = 0; i < std::abs(sum); ++i)
            gaps.emplace(sum > 0 ? edge[0].high : edge[0].low, sum > 0 ? edge[0].low : edge[0].high);
    };
    ForEachEdge(triangles, corners, FindRims(triangles, corners, pointCount), look);
    return gaps;
}

/// How large the holes of open shells are.
class Surfaces
{
public:
    /// @param patches over all holes
    Surfaces(const Shells& shells, std::span<const std::uint32_t> triangles, const std::vector<Corners>& corners,
             const Points& points, std::span<const Corners> patches)
        : m_shellOfPoint(points.size(), Shells::None),
          m_areas(shells.count),
          m_volumes(shells.count),
          m_holes(shells.count)
    {
        for (const std::uint32_t triangle : triangles)
        {
            const std::uint32_t shell = shells.shellOf[triangle];
            if (shell == Shells::None)
                continue;
            const auto& [a, b, c] = corners[triangle];
            // Measured from a point of the mesh, the numbers stay small even if the mesh lies far
            // from zero, so less is lost to rounding. The volume of a closed shell is the same
            // from anywhere.
            const Vector origin(points[0]);
            m_areas[shell] += GetArea(corners[triangle], points);
            m_volumes[shell] +=
                Dot(Vector(points[a]) - origin, Cross(Vector(points[b]) - origin, Vector(points[c]) - origin)) / 6;
            // A patch has points but no shell, so its first point has to tell. Where shells share
            // a point, the last triangle decides.
            for (const std::uint32_t corner : corners[triangle])
                m_shellOfPoint[corner] = shell;
        }
        for (const Corners& patch : patches)
            if (const std::uint32_t shell = m_shellOfPoint[patch[0]]; shell != Shells::None)
                m_holes[shell] += GetArea(patch, points);
    }

    /// Solids that were drawn from both sides seem to enclose nothing.
    [[nodiscard]] bool HasVolume(std::uint32_t shell) const noexcept
    {
        // Area to the power of 1.5 grows like a volume, so the size of the shell doesn't matter. A
        // cube of side 1 has area 6 and needs more than about 0.0015; its volume is 1.
        return std::abs(m_volumes[shell]) > 1e-4 * std::pow(m_areas[shell], 1.5);
    }
    [[nodiscard]] bool HasLargeHoles(std::uint32_t shell) const noexcept
    {
        return m_holes[shell] > LargestHoles * m_areas[shell];
    }

    /// But for large holes.
    void AddPatches(Shells& shells, std::span<const Corners> patches, const Points& points) const
    {
        for (const Corners& patch : patches)
            if (const std::uint32_t shell = m_shellOfPoint[patch[0]]; shell != Shells::None && !HasLargeHoles(shell))
            {
                shells.patches.push_back({points[patch[0]], points[patch[1]], points[patch[2]]});
                // Grows in step with shells.patches, so the entries added here are in the order of
                // the patches.
                shells.shellOf.push_back(shell);
            }
    }

private:
    std::vector<std::uint32_t> m_shellOfPoint;
    std::vector<double> m_areas;
    std::vector<double> m_volumes;
    std::vector<double> m_holes;
};

/// What nothing is joined to sticks out, or stands there twice. It goes where else a patch would lie on it.
void TakeStrays(Shells& shells, std::vector<std::uint32_t> rest, const std::vector<Corners>& corners,
                std::vector<Corners>& patches, std::size_t pointCount)
{
    const std::vector<bool> areOnRim = FindRims(rest, corners, pointCount);
    const auto isOnRim = [&](std::uint32_t corner) { return areOnRim[corner]; };
    std::erase_if(rest, [&](std::uint32_t triangle) { return !std::ranges::all_of(corners[triangle], isOnRim); });
    const auto getPlace = [&](std::uint32_t triangle) { return Sort(corners[triangle]); };
    std::ranges::sort(rest, {}, getPlace);
    // Stray and patch go together, as either alone would leave its edges unbalanced. A stray (1,
    // 2, 3) cancels a patch (3, 2, 1); if both face the same way, both stay.
    std::erase_if(patches,
                  [&](const Corners& patch)
                  {
                      const auto stray = std::ranges::lower_bound(rest, Sort(patch), {}, getPlace);
                      if (stray == rest.end() || getPlace(*stray) != Sort(patch) ||
                          GetWayRound(corners[*stray]) == GetWayRound(patch))
                          return false;
                      // A stray can be used up only once. Afterwards its shell is None, and a
                      // second patch in its place stays.
                      return std::exchange(shells.shellOf[*stray], Shells::None) != Shells::None;
                  });
}

} // namespace

// Patches and areas are worked out before shells is touched, so giving up leaves no trace. Each
// triangle of the rest must belong to a shell, since isClosed uses the shell's number without
// asking for None.
bool CoverSmallHoles(Shells& shells, std::span<const std::uint32_t> rest, const std::vector<Corners>& corners,
                     const Points& points)
{
    const std::vector<Corners> patches = CoverHoles(FindGaps(rest, corners, points.size()), points);
    const Surfaces surfaces(shells, rest, corners, points, patches);
    const auto isClosed = [&](std::uint32_t triangle)
    {
        const std::uint32_t shell = shells.shellOf[triangle];
        return surfaces.HasVolume(shell) && !surfaces.HasLargeHoles(shell);
    };
    if (!std::ranges::all_of(rest, isClosed))
        return false;
    surfaces.AddPatches(shells, patches, points);
    return true;
}

// Goes over the groups twice, because only the last triangle settles whether a shell was drawn
// from both sides throughout, and that decides what stays. The first triangle of a group gives the
// shell for all of it.
bool LeaveOutRepeated(Shells& shells, std::vector<std::uint32_t>& rest, const std::vector<Corners>& corners,
                      std::size_t pointCount)
{
    using Same = std::span<const std::uint32_t>;
    const auto getPlace = [&](std::uint32_t triangle) { return Sort(corners[triangle]); };
    const auto findOtherSide = [&](Same same)
    {
        return std::ranges::find_if(same,
                                    [&, way = GetWayRound(corners[same[0]])](std::uint32_t triangle)
                                    { return GetWayRound(corners[triangle]) != way; });
    };
    const auto list = [&](const auto& add)
    {
        for (const std::uint32_t triangle : rest)
            add(std::ranges::min(corners[triangle]), triangle);
    };
    std::vector<bool> haveOneSide(shells.count);
    bool areAny = false;
    const auto look = [&](Same same)
    {
        areAny = areAny || same.size() > 1;
        if (findOtherSide(same) == same.end())
            haveOneSide[shells.shellOf[same[0]]] = true;
    };
    ForEachEqual<std::uint32_t>(pointCount, list, getPlace, look);
    if (!areAny)
        return false;
    std::vector<std::uint32_t> kept;
    const auto choose = [&](Same same)
    {
        const std::uint32_t shell = shells.shellOf[same[0]];
        const std::size_t before = kept.size();
        // Where some place of the shell has one side only, one triangle stays for each way. In
        // other shells a pair leaves one triangle, and four leave none, so that the wall vanishes.
        if (haveOneSide[shell] || same.size() % 4 != 0) // else a wall between two solids, each drawn from both sides
            kept.push_back(same[0]);
        if (const auto other = findOtherSide(same); haveOneSide[shell] && other != same.end())
            kept.push_back(*other);
        for (const std::uint32_t triangle : same)
            shells.shellOf[triangle] = Shells::None;
        for (const std::uint32_t triangle : std::span(kept).subspan(before))
            shells.shellOf[triangle] = shell;
    };
    ForEachEqual<std::uint32_t>(pointCount, list, getPlace, choose);
    // The groups came by lowest point, but the rest has to be shell by shell in the order of the
    // mesh. The kept triangles have their shells back by now, so these can be the key.
    std::ranges::sort(kept, {}, [&](std::uint32_t triangle) { return std::pair(shells.shellOf[triangle], triangle); });
    rest = std::move(kept);
    return true;
}

void TurnNeighbours(Shells& shells, std::span<const std::uint32_t> rest, std::vector<Corners>& corners,
                    std::size_t pointCount)
{
    bool areAny = false;
    // Two passes the same way don't cancel, so both ends of such an edge are on a rim. Looking
    // there is enough to see whether anything has to turn.
    const auto look = [&](std::span<const Pass> passes)
    { areAny = areAny || (passes.size() == 2 && passes[0].way == passes[1].way); };
    ForEachEdge(rest, corners, FindRims(rest, corners, pointCount), look);
    if (!areAny)
        return;
    const auto count = static_cast<std::uint32_t>(rest.size());
    misc::JoinedSets sets(2 * std::size_t{count}); // each triangle as it is, and turned
    const auto join = [&](std::span<const Pass> passes)
    {
        if (passes.size() != 2)
            return;
        // Neighbours that face the same way pass their edge in opposite ways. If 0 and 1 of 4
        // triangles don't, 0 is joined with 5, which is 1 turned, and 4 with 1.
        const bool faceSameWay = passes[0].way != passes[1].way;
        sets.Join(passes[0].member, passes[1].member + (faceSameWay ? 0 : count));
        sets.Join(passes[0].member + count, passes[1].member + (faceSameWay ? count : 0));
    };
    ForEachEdge(rest, corners, std::vector<bool>(pointCount, true), join);
    std::vector<std::uint32_t> unturned(2 * std::size_t{count});
    for (std::uint32_t member = 0; member < count; ++member)
        ++unturned[sets.Find(member)];
    for (std::uint32_t member = 0; member < count; ++member)
    {
        const std::uint32_t asItIs = sets.Find(member);
        const std::uint32_t turned = sets.Find(member + count);
        // The set that leaves more triangles unturned wins. On a tie the lower root wins, so that
        // one side turns and the other stays. On a surface like a Moebius strip both states end in
        // one set, the pairs are equal and nothing turns.
        if (std::pair(unturned[turned], asItIs) <= std::pair(unturned[asItIs], turned))
            continue;
        shells.turned.push_back(rest[member]);
        std::swap(corners[rest[member]][0], corners[rest[member]][2]);
    }
}

void CloseOrLeaveOpen(Shells& shells, std::span<const std::uint32_t> rest, const std::vector<Corners>& corners,
                      const Points& points)
{
    std::vector<Corners> patches = CoverHoles(FindGaps(rest, corners, points.size()), points);
    // This comes before the areas are summed, else strays would count as surface and their patches
    // as holes.
    TakeStrays(shells, {rest.begin(), rest.end()}, corners, patches, points.size());
    const Surfaces surfaces(shells, rest, corners, points, patches);
    surfaces.AddPatches(shells, patches, points);
    // The sums in surfaces are fixed, so taking out triangles here doesn't change the answer for
    // later ones. Strays are None already and don't set isOpen.
    for (const std::uint32_t triangle : rest)
        if (std::uint32_t& shell = shells.shellOf[triangle]; shell != Shells::None && surfaces.HasLargeHoles(shell))
        {
            shell = Shells::None;
            shells.isOpen = true;
        }
}

bool JoinNearCorners(std::vector<Corners>& corners, const std::vector<std::uint32_t>& triangles, const Points& points)
{
    struct Place
    {
        double height; ///< along a crooked line, on which hardly two points that people draw come together
        std::uint32_t point;
    };
    std::vector<Place> places;
    // None for points that aren't looked at, a point's own number while it stands for itself, else
    // the number of the point that replaces it.
    std::vector<std::uint32_t> joined(points.size(), Shells::None);
    const std::vector<bool> areOnRim = FindRims(triangles, corners, points.size());
    double greatest = 0;
    for (const std::uint32_t triangle : triangles)
        for (const std::uint32_t corner : corners[triangle])
            if (areOnRim[corner] && std::exchange(joined[corner], corner) == Shells::None)
            {
                const Vector point(points[corner]);
                // The direction is about 1 long, so heights differ by hardly more than the points
                // are apart. Near points are therefore near in the sorted list, too.
                places.push_back({Dot(Vector{0.5313, 0.6127, 0.5851}, point), corner});
                greatest = std::max({greatest, std::abs(point.x), std::abs(point.y), std::abs(point.z)});
            }
    std::ranges::sort(places, {}, &Place::height);
    const double tolerance = FileRounding * greatest;
    bool areAny = false;
    // A point that was replaced draws no others, so joins don't chain. With a tolerance of 1 and
    // points at 0, 0.8 and 1.6 along the line, 0.8 becomes 0 and 1.6 stays.
    for (auto place = places.begin(); place != places.end(); ++place)
        for (auto next = place + 1;
             joined[place->point] == place->point && next != places.end() && next->height <= place->height + tolerance;
             ++next)
            if (GetLength(Vector(points[next->point]) - Vector(points[place->point])) <= tolerance)
            {
                joined[next->point] = place->point;
                areAny = true;
            }
    // Points that replace others stand for themselves, so one look is enough. The corners of all
    // triangles change, not just of those asked about, so that neighbours go on sharing their
    // points.
    if (areAny)
        for (Corners& triangle : corners)
            for (std::uint32_t& corner : triangle)
                corner = joined[corner] == Shells::None ? corner : joined[corner];
    return areAny;
}

} // namespace collision
