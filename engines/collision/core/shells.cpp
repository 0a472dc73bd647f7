#include <engines/collision/core/shells.h>

#include <engines/collision/core/mending.h>

#include <misc/numbers/JoinedSets.h>

#include <algorithm>
#include <bit>
#include <functional>
#include <span>
#include <utility>

namespace collision
{
namespace
{

std::uint64_t HashPoint(const cadcam::vxTPoint3d<float>& point) noexcept
{
    const auto bits = [](float value) { return std::uint64_t{std::bit_cast<std::uint32_t>(value + 0.0F)}; }; // -0 is 0
    return Mix(Mix(bits(point.x) << 32 | bits(point.y)) + bits(point.z));
}

/// For each item the number of the first one that is equal.
template <class Item, class Hash>
std::vector<std::uint32_t> FindFirsts(const std::vector<Item>& items, const Hash& hash)
{
    const std::size_t slots = std::bit_ceil(items.size() + 1) * 2;
    std::vector<std::uint32_t> table(slots, Shells::None);
    std::vector<std::uint32_t> firsts(items.size());
    for (std::uint32_t i = 0; i < items.size(); ++i)
    {
        std::size_t slot = hash(items[i]) & (slots - 1);
        while (table[slot] != Shells::None && items[table[slot]] != items[i])
            slot = (slot + 1) & (slots - 1);
        if (table[slot] == Shells::None)
            table[slot] = i;
        firsts[i] = table[slot];
    }
    return firsts;
}

/// Gives equal points the same number, and keeps one of each.
std::vector<Corners> NumberCorners(const cadcam::vxTMesh<float>& mesh, Points& points)
{
    std::vector<std::uint32_t> numbers = FindFirsts(mesh.GetPoints(), HashPoint);
    for (std::uint32_t i = 0; i < numbers.size(); ++i)
    {
        const bool isNew = numbers[i] == i;
        numbers[i] = isNew ? static_cast<std::uint32_t>(points.size()) : numbers[numbers[i]];
        if (isNew)
            points.push_back(mesh.GetPoints()[i]);
    }
    std::vector<Corners> corners;
    corners.reserve(mesh.GetNumberOfTriangles());
    for (const auto& triangle : mesh.GetTriangles())
        corners.push_back({numbers[triangle.points[0]], numbers[triangle.points[1]], numbers[triangle.points[2]]});
    return corners;
}

bool HasThreeCorners(const Corners& triangle) noexcept
{
    const auto& [a, b, c] = triangle;
    return a != b && b != c && c != a;
}

/// Triangles in the same place that face opposite ways add up to 0.
std::uint64_t HashSide(const Corners& corners) noexcept
{
    const auto& [a, b, c] = corners;
    const std::uint64_t hash = Mix(Mix(a) + Mix(b) + Mix(c));
    return !HasThreeCorners(corners) ? 0 : GetWayRound(corners) > 0 ? hash : -hash;
}

/// 0 for triangles that pass each edge as often one way as the other, added up.
std::uint64_t HashEdges(const Corners& corners) noexcept
{
    const auto& [a, b, c] = corners;
    return HashEdge(a, b) + HashEdge(b, c) + HashEdge(c, a);
}

/// Triangles that aren't closed, with three corners each.
using Rest = std::vector<std::uint32_t>;

/// Parts what hangs together into closed shells.
Rest TakeShells(Shells& shells, const std::vector<Corners>& corners, const Points& points)
{
    misc::JoinedSets surfaces(points.size());
    for (const Corners& triangle : corners)
    {
        surfaces.Join(triangle[0], triangle[1]);
        surfaces.Join(triangle[1], triangle[2]);
    }
    struct Surface
    {
        std::uint32_t rest = Shells::None;  ///< the shell of all that isn't closed
        std::uint32_t shell = Shells::None; ///< that is looked at
        std::uint64_t edges = 0;            ///< of it; 0 when each is passed as often one way as the other
        std::uint64_t sides = 0;            ///< of it; 0 when each triangle faces both ways: that encloses nothing
    };
    std::vector<Surface> found(points.size()); // by the first of its points
    std::vector<bool> areClosed;               // the shells
    const auto addShell = [&]
    {
        areClosed.push_back(false);
        return shells.count++;
    };
    shells = {};
    for (const Corners& triangle : corners)
    {
        const std::uint32_t first = surfaces.Find(triangle[0]);
        Surface& surface = found[first];
        if (surface.rest == Shells::None)
        {
            surface.rest = addShell();
            shells.points.push_back(points[first]);
        }
        if (surface.shell == Shells::None)
            surface.shell = addShell();
        shells.shellOf.push_back(surface.shell);
        surface.edges += HashEdges(triangle);
        surface.sides += HashSide(triangle);
        if (surface.edges == 0)
        {
            areClosed[surface.shell] = surface.sides != 0;
            surface = {.rest = surface.rest};
        }
    }
    Rest rest;
    for (std::uint32_t i = 0; i < corners.size(); ++i)
        if (!areClosed[shells.shellOf[i]])
        {
            shells.areAllSound = false;
            shells.shellOf[i] = HasThreeCorners(corners[i]) ? found[surfaces.Find(corners[i][0])].rest : Shells::None;
            if (HasThreeCorners(corners[i]))
                rest.push_back(i);
        }
    std::ranges::stable_sort(rest, {}, [&](std::uint32_t triangle) { return shells.shellOf[triangle]; });
    return rest;
}

/// Sound solids may also come after an open one. They begin where the edges added up to the same.
void TakeLaterShells(Shells& shells, const std::vector<Corners>& corners, Rest& rest)
{
    std::vector<std::uint64_t> edges(1); // added up before each triangle, and after the last one
    for (const std::uint32_t triangle : rest)
        edges.push_back(edges.back() + HashEdges(corners[triangle]));
    const std::vector<std::uint32_t> firsts = FindFirsts(edges, std::identity());
    struct Place
    {
        std::uint64_t edges = 0;
        std::uint64_t sides = 0;
    };
    std::vector<Place> places(1);                  // the same for the triangles that are left
    std::vector<std::size_t> starts(edges.size()); // the last of these places with the same edges
    Rest left;
    for (std::size_t i = 0; i < rest.size(); ++i)
    {
        const Place here = {edges[i + 1], places.back().sides + HashSide(corners[rest[i]])};
        left.push_back(rest[i]);
        places.push_back(here);
        std::size_t& start = starts[firsts[i + 1]];
        if (start >= left.size() || places[start].edges != here.edges || places[start].sides == here.sides)
            start = left.size();
        else
        {
            for (const std::uint32_t member : std::span(left).subspan(start))
                shells.shellOf[member] = shells.count;
            ++shells.count;
            left.resize(start);
            places.resize(start + 1);
        }
    }
    rest = std::move(left);
}

} // namespace

Shells FindShells(const cadcam::vxTMesh<float>& mesh)
{
    Points points;
    std::vector<Corners> corners = NumberCorners(mesh, points);
    Shells shells;
    Rest rest = TakeShells(shells, corners, points);
    if (rest.empty() || CoverSmallHoles(shells, rest, corners, points))
        return shells;
    if (JoinNearCorners(corners, rest, points))
        rest = TakeShells(shells, corners, points);
    TurnNeighbours(shells, rest, corners, points.size());
    TakeLaterShells(shells, corners, rest);
    if (LeaveOutRepeated(shells, rest, corners, points.size()))
    {
        TurnNeighbours(shells, rest, corners, points.size());
        TakeLaterShells(shells, corners, rest);
    }
    CloseOrLeaveOpen(shells, rest, corners, points);
    return shells;
}

} // namespace collision
