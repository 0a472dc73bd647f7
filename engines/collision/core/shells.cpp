#include <engines/collision/core/shells.h>

#include <engines/collision/core/JoinedSets.h>
#include <engines/collision/core/mending.h>

#include <bit>
#include <span>
#include <unordered_map>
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

/// For each point the first one that is equal.
std::vector<std::uint32_t> FindEqualPoints(const Points& points)
{
    const std::size_t slots = std::bit_ceil(points.size() + 1) * 2;
    std::vector<std::uint32_t> table(slots, Shells::None);
    std::vector<std::uint32_t> firsts(points.size());
    for (std::uint32_t i = 0; i < points.size(); ++i)
    {
        std::size_t slot = HashPoint(points[i]) & (slots - 1);
        while (table[slot] != Shells::None && points[table[slot]] != points[i])
            slot = (slot + 1) & (slots - 1);
        if (table[slot] == Shells::None)
            table[slot] = i;
        firsts[i] = table[slot];
    }
    return firsts;
}

/// Gives equal points the same number.
std::vector<Corners> NumberCorners(const cadcam::vxTMesh<float>& mesh)
{
    const std::vector<std::uint32_t> firsts = FindEqualPoints(mesh.GetPoints());
    std::vector<Corners> numbers;
    numbers.reserve(mesh.GetNumberOfTriangles());
    for (const auto& triangle : mesh.GetTriangles())
        numbers.push_back({firsts[triangle.points[0]], firsts[triangle.points[1]], firsts[triangle.points[2]]});
    return numbers;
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
    JoinedSets surfaces(points.size());
    for (const Corners& triangle : corners)
    {
        surfaces.Join(triangle[0], triangle[1]);
        surfaces.Join(triangle[1], triangle[2]);
    }
    struct Surface
    {
        std::uint32_t shell = Shells::None; ///< that isn't closed yet
        std::uint64_t edges = 0;            ///< 0 when each edge is passed as often one way as the other
        std::uint64_t sides = 0;            ///< 0 when each triangle faces both ways: that encloses nothing yet
        bool isKnown = false;
    };
    std::vector<Surface> found(points.size()); // by the first of its points
    shells = {};
    for (const Corners& triangle : corners)
    {
        const std::uint32_t first = surfaces.Find(triangle[0]);
        Surface& surface = found[first];
        if (!std::exchange(surface.isKnown, true))
            shells.points.push_back(points[first]);
        if (surface.shell == Shells::None)
            surface.shell = shells.count++;
        shells.shellOf.push_back(surface.shell);
        surface.edges += HashEdges(triangle);
        surface.sides += HashSide(triangle);
        if (surface.edges == 0 && surface.sides != 0)
            surface = {.isKnown = true};
    }
    std::vector<bool> isOpen(shells.count);
    for (const Surface& surface : found)
        if (surface.shell != Shells::None)
            isOpen[surface.shell] = true;
    Rest rest;
    for (std::uint32_t i = 0; i < corners.size(); ++i)
        if (isOpen[shells.shellOf[i]])
        {
            shells.areAllSound = false;
            if (HasThreeCorners(corners[i]))
                rest.push_back(i);
            else
                shells.shellOf[i] = Shells::None;
        }
    return rest;
}

/// Sound solids may also come after an open one. They begin where the edges added up to the same.
void TakeLaterShells(Shells& shells, const std::vector<Corners>& corners, Rest& rest)
{
    struct Sums
    {
        std::uint64_t edges = 0;
        std::uint64_t sides = 0;
    };
    std::vector<Sums> sums(1); // before each triangle that is left, and after the last one
    std::unordered_map<std::uint64_t, std::size_t> starts = {{0, 0}}; // by the sums of edges
    starts.reserve(rest.size());
    Rest left;
    for (const std::uint32_t triangle : rest)
    {
        const Sums now = {sums.back().edges + HashEdges(corners[triangle]),
                          sums.back().sides + HashSide(corners[triangle])};
        left.push_back(triangle);
        sums.push_back(now);
        std::size_t& start = starts.emplace(now.edges, left.size()).first->second;
        if (start >= left.size() || sums[start].edges != now.edges)
            start = left.size();
        else if (sums[start].sides != now.sides)
        {
            for (const std::uint32_t member : std::span(left).subspan(start))
                shells.shellOf[member] = shells.count;
            ++shells.count;
            left.resize(start);
            sums.resize(start + 1);
        }
    }
    rest = std::move(left);
}

} // namespace

Shells FindShells(const cadcam::vxTMesh<float>& mesh)
{
    const Points& points = mesh.GetPoints();
    std::vector<Corners> corners = NumberCorners(mesh);
    Shells shells;
    Rest rest = TakeShells(shells, corners, points);
    if (rest.empty() || CoverSmallHoles(shells, rest, corners, points))
        return shells;
    if (JoinNearCorners(corners, rest, points))
        rest = TakeShells(shells, corners, points);
    TurnNeighbours(shells, rest, corners);
    TakeLaterShells(shells, corners, rest);
    if (LeaveOutRepeated(shells, rest, corners))
    {
        TurnNeighbours(shells, rest, corners);
        TakeLaterShells(shells, corners, rest);
    }
    CloseOrLeaveOpen(shells, rest, corners, points);
    return shells;
}

} // namespace collision
