#include <engines/collision/core/winding.h>

#include <engines/collision/core/Stack.h>
#include <engines/collision/core/boxtests.h>
#include <engines/collision/core/pieces.h>
#include <engines/collision/core/rims.h>

#include <algorithm>
#include <array>
#include <bit>
#include <cmath>
#include <map>
#include <optional>

namespace collision
{
namespace
{

/// The ray, and the plane in which it is a point. Its direction is (1, y, z), or the same with the axes exchanged.
class Ray
{
public:
    Ray(const Vector& start, std::size_t mainAxis, double y, double z) noexcept
        : m_mainAxis(mainAxis), m_y(y), m_z(z), m_start(start), m_flatStart(Flatten(start))
    {
    }

    [[nodiscard]] Vector GetDirection() const noexcept
    {
        if (m_mainAxis == 0)
            return {1, m_y, m_z};
        return m_mainAxis == 1 ? Vector{m_z, 1, m_y} : Vector{m_y, m_z, 1};
    }

    /// 1 when the ray leaves through the triangle, -1 when it enters, 0 when it passes by; nothing when it starts so
    /// close to the plane of the triangle that this can't be told.
    [[nodiscard]] std::optional<int> FindCrossing(const Triangle& triangle, double tolerance) const noexcept
    {
        const int winding = FindWinding(triangle);
        if (winding == 0)
            return 0;
        const Vector normal = GetNormal(triangle);
        const double height = Dot(normal, Vector(triangle[0]) - m_start);
        if (height * height <= tolerance * tolerance * GetSquaredLength(normal))
            return std::nullopt;
        return (height > 0) == (winding > 0) ? winding : 0;
    }

    /// The same for the whole line, which has neither start nor end.
    [[nodiscard]] int FindWinding(const Triangle& triangle) const noexcept
    {
        const std::array<Flat, 3> flat = {
            Flatten(Vector(triangle[0])), Flatten(Vector(triangle[1])), Flatten(Vector(triangle[2]))};
        return PassEdge(flat[0], flat[1]) + PassEdge(flat[1], flat[2]) + PassEdge(flat[2], flat[0]);
    }

private:
    struct Flat
    {
        double y;
        double z;
    };

    [[nodiscard]] Flat Flatten(const Vector& point) const noexcept
    {
        if (m_mainAxis == 0)
            return {point.y - m_y * point.x, point.z - m_z * point.x};
        if (m_mainAxis == 1)
            return {point.z - m_y * point.y, point.x - m_z * point.y};
        return {point.x - m_y * point.z, point.y - m_z * point.z};
    }

    /// Whether the edge crosses the half line from the start towards greater y: 1 upwards, -1 downwards. The sum is the
    /// same for both ways along the edge.
    [[nodiscard]] int PassEdge(const Flat& from, const Flat& to) const noexcept
    {
        const bool isUpwards = from.z <= m_flatStart.z && m_flatStart.z < to.z;
        const bool isDownwards = to.z <= m_flatStart.z && m_flatStart.z < from.z;
        if (!isUpwards && !isDownwards)
            return 0;
        const Flat& low = isUpwards ? from : to;
        const Flat& high = isUpwards ? to : from;
        const double side = (high.y - low.y) * (m_flatStart.z - low.z) - (high.z - low.z) * (m_flatStart.y - low.y);
        if (side <= 0)
            return 0;
        return isUpwards ? 1 : -1;
    }

    std::size_t m_mainAxis;
    double m_y;
    double m_z;
    Vector m_start;
    Flat m_flatStart;
};

/// A box without thickness from the start to beyond the tree.
TurnedBox MakeRod(const Tree& tree, const Vector& start, const Vector& direction) noexcept
{
    const Vector along = (1 / GetLength(direction)) * direction;
    const Vector fromCentre = start - tree.GetCentre();
    const double halfLength = (GetLength(fromCentre) + tree.GetRadius()) / 2;
    const Vector side = std::abs(along.x) < 0.7 ? Vector{1, 0, 0} : Vector{0, 1, 0};
    const Vector across = Cross(along, side);
    const Vector unitAcross = (1 / GetLength(across)) * across;
    TurnedBox rod;
    rod.centre = ToFloats(fromCentre + halfLength * along);
    rod.axes = {ToFloats(along), ToFloats(unitAcross), ToFloats(Cross(along, unitAcross))};
    rod.halfSize = {static_cast<float>(halfLength), 0, 0};
    rod.radius = static_cast<float>(halfLength);
    return rod;
}

/// Along the axes, around these triangles.
TurnedBox MakeBox(const Tree& tree, std::span<const std::uint32_t> triangles) noexcept
{
    Vector low(tree.GetTriangles()[triangles[0]][0]);
    Vector high = low;
    for (const std::uint32_t triangle : triangles)
        for (const auto& corner : tree.GetTriangles()[triangle])
        {
            const auto& [x, y, z] = Vector(corner);
            low = {std::min(low.x, x), std::min(low.y, y), std::min(low.z, z)};
            high = {std::max(high.x, x), std::max(high.y, y), std::max(high.z, z)};
        }
    const Vector half = 0.5 * (high - low);
    TurnedBox box;
    box.centre = ToFloats(low + half - tree.GetCentre());
    box.axes = {ToFloats({1, 0, 0}), ToFloats({0, 1, 0}), ToFloats({0, 0, 1})};
    box.halfSize = {static_cast<float>(half.x), static_cast<float>(half.y), static_cast<float>(half.z)};
    box.radius = static_cast<float>(GetLength(half));
    return box;
}

/// Calls back with each triangle that may reach into the box, until the answer is false.
/// @returns whether it never was
template <class Visit>
bool VisitNear(const Tree& tree, const TurnedBox& box, const Visit& visit)
{
    const float slack = static_cast<float>(BoxRounding * (2 * tree.GetRadius() + 2 * double{box.radius}));
    const BoxTests::FindNear findNear = GetBoxTests().findNear;
    Stack<std::uint32_t, GreatestTreeDepth * BoxNode::Width> waiting;
    waiting.Push(0);
    while (!waiting.IsEmpty())
    {
        const BoxNode& node = tree.GetNodes()[waiting.Pop()];
        BoxDistances distances;
        for (unsigned near = findNear(node, box, slack, 0, distances); near != 0; near &= near - 1)
        {
            const BoxContent content = node.contents[static_cast<std::size_t>(std::countr_zero(near))];
            if (!content.IsTriangle())
                waiting.Push(content.GetIndex());
            else if (!visit(content.GetIndex()))
                return false;
        }
    }
    return true;
}

/// The same with those that may lie on the way.
template <class Visit>
bool VisitAlong(const Tree& tree, const Vector& start, const Vector& direction, const Visit& visit)
{
    return VisitNear(tree, MakeRod(tree, start, direction), visit);
}

/// Calls back with each triangle that counts and that the ray crosses, and how. False when it starts too close to one
/// to tell.
template <class Counts, class OnCrossing>
bool FollowRay(const Tree& tree, const Ray& ray, const Vector& start, double tolerance, const Counts& counts,
               const OnCrossing& onCrossing)
{
    return VisitAlong(tree,
                      start,
                      ray.GetDirection(),
                      [&](std::uint32_t triangle)
                      {
                          if (!counts(triangle))
                              return true;
                          const std::optional<int> crossing =
                              ray.FindCrossing(tree.GetTriangles()[triangle], tolerance);
                          if (crossing && *crossing != 0)
                              onCrossing(triangle, *crossing);
                          return crossing.has_value();
                      });
}

template <class Result>
struct Count
{
    Result result{};
    bool isSure = false; ///< not when the start lies on the surface
};

/// Counts along one ray after the other until one gives an answer.
template <class Result, class Counts, class OnCrossing>
Count<Result> FollowRays(const Tree& tree, const Vector& start, double tolerance, const Counts& counts,
                         const OnCrossing& onCrossing)
{
    // Crooked ones: they run along no face that people draw.
    constexpr std::array<std::array<double, 2>, 6> slopes = {{{0.0173, 0.0291},
                                                              {-0.1307, 0.0719},
                                                              {0.2113, -0.1931},
                                                              {-0.3171, -0.2917},
                                                              {0.4373, 0.3571},
                                                              {0.0137, -0.5113}}};
    Count<Result> count;
    for (std::size_t attempt = 0; attempt < slopes.size() && !count.isSure; ++attempt)
    {
        count.result = {};
        const Ray ray(start, attempt % 3, slopes[attempt][0], slopes[attempt][1]);
        count.isSure =
            FollowRay(tree,
                      ray,
                      start,
                      tolerance,
                      counts,
                      [&](std::uint32_t triangle, int crossing) { onCrossing(count.result, triangle, crossing); });
    }
    return count;
}

Vector GetUnitNormal(const Triangle& triangle) noexcept
{
    const Vector normal = GetNormal(triangle);
    return 1 / GetLength(normal) * normal;
}

/// The line in which a triangle passes through the plane of another one: both ends, in the order of this direction.
/// @param reach that it has to have on both sides
std::optional<std::array<Vector, 2>> CutByPlane(const Triangle& triangle, const Triangle& other, double reach,
                                                const Vector& direction) noexcept
{
    const Vector normal = GetUnitNormal(other);
    std::array<double, 3> heights{};
    for (std::size_t i = 0; i < 3; ++i)
        heights[i] = Dot(normal, Vector(triangle[i]) - Vector(other[0]));
    const auto [lowest, highest] = std::ranges::minmax(heights);
    if (lowest >= -reach || highest < reach)
        return std::nullopt;
    std::array<Vector, 2> ends;
    std::size_t count = 0;
    for (std::size_t i = 0; i < 3; ++i)
        if (const std::size_t next = (i + 1) % 3; (heights[i] < 0) != (heights[next] < 0))
        {
            const Vector from(triangle[i]);
            ends[count++] = from + heights[i] / (heights[i] - heights[next]) * (Vector(triangle[next]) - from);
        }
    if (Dot(direction, ends[1] - ends[0]) < 0)
        std::swap(ends[0], ends[1]);
    return ends;
}

} // namespace

bool IsInside(const Tree& tree, const Vector& point)
{
    if (!tree.HasInside() || GetLength(point - tree.GetCentre()) > tree.GetRadius())
        return false;
    return FollowRays<int>(
               tree,
               point,
               1e-10,
               [&tree](std::uint32_t triangle) { return tree.GetInnerSide(triangle) != 0; },
               [&tree](int& winding, std::uint32_t triangle, int crossing)
               { winding += tree.GetInnerSide(triangle) * crossing; })
               .result != 0;
}

PiecesAround FindPiecesAround(const Tree& tree, const std::vector<std::uint32_t>& enclosedBy, std::uint32_t ownPiece,
                              const Vector& point)
{
    const double tolerance = FileRounding * (GetLength(tree.GetCentre()) + tree.GetRadius());
    const Ray ray(point, 0, 0.0173, 0.0291);
    std::map<std::uint32_t, int> windings;
    PiecesAround around;
    VisitAlong(tree,
               point,
               ray.GetDirection(),
               [&](std::uint32_t triangle)
               {
                   const std::uint32_t piece = enclosedBy[triangle];
                   if (piece == LoosePieces::None || piece == ownPiece)
                       return true;
                   if (const auto crossing = ray.FindCrossing(tree.GetTriangles()[triangle], tolerance))
                       windings[piece] += *crossing;
                   else
                       around.touching.push_back(piece);
                   return true;
               });
    for (const auto& [piece, winding] : windings)
        if (winding != 0 && std::ranges::find(around.touching, piece) == around.touching.end())
            around.enclosing.push_back(piece);
    return around;
}

bool IsAlone(const Tree& tree, const std::vector<std::uint32_t>& enclosedBy, std::span<const std::uint32_t> triangles)
{
    return VisitNear(tree,
                     MakeBox(tree, triangles),
                     [&, piece = enclosedBy[triangles[0]]](std::uint32_t other)
                     { return enclosedBy[other] == piece || enclosedBy[other] == LoosePieces::None; });
}

std::vector<Vector> FindSidesOfCrossings(const Tree& tree, std::uint32_t triangle,
                                         const std::function<bool(std::uint32_t)>& counts)
{
    const double step = 2 * FileRounding * (GetLength(tree.GetCentre()) + tree.GetRadius()); // more than a touch
    const Triangle& own = tree.GetTriangles()[triangle];
    std::vector<Vector> sides;
    if (!HasArea(own))
        return sides;
    const auto look = [&](const Triangle& other)
    {
        const Vector normal = GetUnitNormal(other);
        const Vector along = Cross(GetUnitNormal(own), normal);
        const auto cut = CutByPlane(own, other, step, along);
        const auto otherCut = CutByPlane(other, own, 0, along);
        if (!cut || !otherCut)
            return;
        const auto isBefore = [&](const Vector& a, const Vector& b) { return Dot(along, a) < Dot(along, b); };
        const Vector first = std::max((*cut)[0], (*otherCut)[0], isBefore);
        const Vector last = std::min((*cut)[1], (*otherCut)[1], isBefore);
        if (!isBefore(first, last))
            return;
        const Vector across = Cross(along, GetUnitNormal(own));
        const Vector way = step / Dot(normal, across) * across;
        sides.push_back(0.5 * (first + last) + way);
        sides.push_back(0.5 * (first + last) - way);
    };
    VisitNear(tree,
              MakeBox(tree, {&triangle, 1}),
              [&](std::uint32_t other)
              {
                  if (counts(other) && HasArea(tree.GetTriangles()[other]))
                      look(tree.GetTriangles()[other]);
                  return true;
              });
    return sides;
}

std::vector<Passage> FindPassages(const Tree& tree, std::uint32_t triangle, double tolerance)
{
    const Triangle& own = tree.GetTriangles()[triangle];
    const Vector normal = GetNormal(own);
    const std::array<double, 3> sizes = {std::abs(normal.x), std::abs(normal.y), std::abs(normal.z)};
    const auto mainAxis = static_cast<std::size_t>(std::ranges::max_element(sizes) - sizes.begin());
    const Vector start = GetMiddle(own);
    const Ray ray(start, mainAxis, 0.0173, 0.0291);
    std::vector<Passage> passages;
    VisitAlong(tree,
               start - 4 * tolerance * ray.GetDirection(),
               ray.GetDirection(),
               [&](std::uint32_t other)
               {
                   const std::optional<int> crossing = ray.FindCrossing(tree.GetTriangles()[other], tolerance);
                   if (!crossing)
                       passages.push_back({other, ray.FindWinding(tree.GetTriangles()[other]), true});
                   else if (*crossing != 0)
                       passages.push_back({other, *crossing, false});
                   return true;
               });
    return passages;
}

} // namespace collision
