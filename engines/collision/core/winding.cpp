#include <engines/collision/core/winding.h>

#include <engines/collision/core/Stack.h>
#include <engines/collision/core/boxtests.h>
#include <engines/collision/core/shells.h>

#include <array>
#include <bit>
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
        const std::array<Flat, 3> flat = {
            Flatten(Vector(triangle[0])), Flatten(Vector(triangle[1])), Flatten(Vector(triangle[2]))};
        const int winding = PassEdge(flat[0], flat[1]) + PassEdge(flat[1], flat[2]) + PassEdge(flat[2], flat[0]);
        if (winding == 0)
            return 0;
        const Vector normal = GetNormal(triangle);
        const double height = Dot(normal, Vector(triangle[0]) - m_start);
        if (height * height <= tolerance * tolerance * GetSquaredLength(normal))
            return std::nullopt;
        return (height > 0) == (winding > 0) ? winding : 0;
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

/// How often the triangles wind round the start of the ray; nothing when it lies too close to one to tell.
template <class GetSide>
std::optional<int> FollowRay(const Tree& tree, const Ray& ray, const Vector& start, double tolerance,
                             const GetSide& getSide)
{
    const TurnedBox rod = MakeRod(tree, start, ray.GetDirection());
    const float slack = static_cast<float>(BoxRounding * (2 * tree.GetRadius() + 2 * double{rod.radius}));
    const BoxTests::FindNear findNear = GetBoxTests().findNear;
    Stack<std::uint32_t, GreatestTreeDepth * BoxNode::Width> waiting;
    waiting.Push(0);
    int winding = 0;
    while (!waiting.IsEmpty())
    {
        const BoxNode& node = tree.GetNodes()[waiting.Pop()];
        BoxDistances distances;
        for (unsigned near = findNear(node, rod, slack, 0, distances); near != 0; near &= near - 1)
        {
            const BoxContent content = node.contents[static_cast<std::size_t>(std::countr_zero(near))];
            if (!content.IsTriangle())
            {
                waiting.Push(content.GetIndex());
                continue;
            }
            const int side = getSide(content.GetIndex());
            if (side == 0)
                continue;
            const std::optional<int> crossing = ray.FindCrossing(tree.GetTriangles()[content.GetIndex()], tolerance);
            if (!crossing)
                return std::nullopt;
            winding += side * *crossing;
        }
    }
    return winding;
}

/// @param getSide 1 for triangles that count, -1 for those that count the other way round, else 0
template <class GetSide>
bool AreAround(const Tree& tree, const Vector& point, double tolerance, const GetSide& getSide)
{
    if (GetLength(point - tree.GetCentre()) > tree.GetRadius())
        return false;
    // Crooked ones: they run along no face that people draw.
    constexpr std::array<std::array<double, 2>, 6> slopes = {{{0.0173, 0.0291},
                                                              {-0.1307, 0.0719},
                                                              {0.2113, -0.1931},
                                                              {-0.3171, -0.2917},
                                                              {0.4373, 0.3571},
                                                              {0.0137, -0.5113}}};
    for (std::size_t attempt = 0; attempt < slopes.size(); ++attempt)
        if (const auto winding = FollowRay(
                tree, Ray(point, attempt % 3, slopes[attempt][0], slopes[attempt][1]), point, tolerance, getSide))
            return *winding != 0;
    return true; // on the surface
}

} // namespace

bool IsInside(const Tree& tree, const Vector& point)
{
    return tree.HasInside() &&
           AreAround(tree, point, 1e-10, [&](std::uint32_t triangle) { return tree.GetInnerSide(triangle); });
}

bool AreAround(const Tree& tree, const std::vector<std::uint32_t>& shellOf, const std::vector<std::int8_t>& sides,
               std::int8_t side, const Vector& point)
{
    return AreAround(tree,
                     point,
                     FileRounding * (GetLength(tree.GetCentre()) + tree.GetRadius()),
                     [&](std::uint32_t triangle)
                     { return shellOf[triangle] != Shells::None && sides[shellOf[triangle]] == side ? 1 : 0; });
}

} // namespace collision
