#include <engines/collision/core/boxlayout.h>

#include <engines/collision/core/sidebyside.h>

#include <algorithm>
#include <cmath>
#include <limits>

namespace collision
{
namespace
{

using FloatPoint = cadcam::vxTPoint3d<float>;
using Axes = std::array<Vector, 3>;

float GetCoordinate(const FloatPoint& point, std::size_t axis) noexcept
{
    return axis == 0 ? point.x : axis == 1 ? point.y : point.z;
}

/// How many triangles go below each of up to eight boxes. All but the last are full down to their lowest nodes: then a
/// node of eight boxes is there for seven triangles, which is as few as can be.
struct Division
{
    explicit Division(std::size_t triangles) noexcept
    {
        while (full * BoxNode::Width < triangles)
            full *= BoxNode::Width;
        count = (triangles + full - 1) / full;
    }
    [[nodiscard]] std::size_t GetSize(std::size_t part, std::size_t triangles) const noexcept
    {
        return std::min(full, triangles - part * full);
    }
    /// How many nodes there are below a box that is full.
    [[nodiscard]] std::size_t GetNodesOfFull() const noexcept { return (full - 1) / (BoxNode::Width - 1); }

    std::size_t full = 1;
    std::size_t count;
};

/// How many nodes there are below a box around so many triangles.
std::size_t CountNodes(std::size_t triangles) noexcept
{
    if (triangles <= 1)
        return 0;
    const Division division(triangles);
    const std::size_t last = division.count - 1;
    return 1 + last * division.GetNodesOfFull() + CountNodes(division.GetSize(last, triangles));
}

struct Item
{
    FloatPoint middle;
    std::uint32_t triangle;
};

/// Cuts across the longest side until each part holds one box, then goes on within the parts.
void Arrange(std::span<Item> items, std::size_t full, std::size_t count)
{
    if (items.size() <= 1)
        return;
    if (count == 1)
    {
        const Division division(items.size());
        Arrange(items, division.full, division.count);
        return;
    }
    FloatPoint low = items[0].middle;
    FloatPoint high = low;
    for (const Item& item : items)
    {
        low = {std::min(low.x, item.middle.x), std::min(low.y, item.middle.y), std::min(low.z, item.middle.z)};
        high = {std::max(high.x, item.middle.x), std::max(high.y, item.middle.y), std::max(high.z, item.middle.z)};
    }
    const FloatPoint size = high - low;
    const std::size_t axis = size.x >= size.y && size.x >= size.z ? 0 : size.y >= size.z ? 1 : 2;
    const std::size_t left = (count + 1) / 2;
    const std::size_t cut = left * full;
    std::ranges::nth_element(items,
                             items.begin() + static_cast<std::ptrdiff_t>(cut),
                             [axis](const Item& a, const Item& b)
                             {
                                 const float x = GetCoordinate(a.middle, axis);
                                 const float y = GetCoordinate(b.middle, axis);
                                 return x < y || (x == y && a.triangle < b.triangle);
                             });
    DoEach(items.size(),
           2,
           [&](std::size_t side)
           {
               if (side == 0)
                   Arrange(items.first(cut), full, left);
               else
                   Arrange(items.subspan(cut), full, count - left);
           });
}

/// Sums over points, from which the directions follow in which they spread.
struct Spread
{
    double count = 0;
    Vector sum;
    std::array<double, 6> products{}; ///< xx, xy, xz, yy, yz, zz

    void Add(const Vector& p) noexcept
    {
        ++count;
        sum = sum + p;
        const std::array<double, 6> own = {p.x * p.x, p.x * p.y, p.x * p.z, p.y * p.y, p.y * p.z, p.z * p.z};
        for (std::size_t i = 0; i < own.size(); ++i)
            products[i] += own[i];
    }
    void Add(const Spread& other) noexcept
    {
        count += other.count;
        sum = sum + other.sum;
        for (std::size_t i = 0; i < products.size(); ++i)
            products[i] += other.products[i];
    }

    /// The axes of the ellipsoid that the points fill, by Jacobi's rotations.
    [[nodiscard]] Axes GetAxes() const noexcept
    {
        const Vector mean = (1 / count) * sum;
        double m[3][3] = {{products[0] / count - mean.x * mean.x,
                           products[1] / count - mean.x * mean.y,
                           products[2] / count - mean.x * mean.z},
                          {0, products[3] / count - mean.y * mean.y, products[4] / count - mean.y * mean.z},
                          {0, 0, products[5] / count - mean.z * mean.z}};
        m[1][0] = m[0][1];
        m[2][0] = m[0][2];
        m[2][1] = m[1][2];
        double v[3][3] = {{1, 0, 0}, {0, 1, 0}, {0, 0, 1}}; // a column for each axis
        constexpr std::size_t pairs[3][2] = {{0, 1}, {0, 2}, {1, 2}};
        for (int sweep = 0; sweep < 8; ++sweep)
            for (const auto& [p, q] : pairs)
            {
                if (std::abs(m[p][q]) <= 1e-9 * (std::abs(m[p][p]) + std::abs(m[q][q])))
                    continue;
                const double theta = (m[q][q] - m[p][p]) / (2 * m[p][q]);
                const double t = (theta >= 0 ? 1 : -1) / (std::abs(theta) + std::sqrt(theta * theta + 1));
                const double c = 1 / std::sqrt(t * t + 1);
                const double s = t * c;
                for (std::size_t k = 0; k < 3; ++k)
                {
                    const double kp = m[k][p];
                    const double kq = m[k][q];
                    m[k][p] = c * kp - s * kq;
                    m[k][q] = s * kp + c * kq;
                }
                for (std::size_t k = 0; k < 3; ++k)
                {
                    const double pk = m[p][k];
                    const double qk = m[q][k];
                    m[p][k] = c * pk - s * qk;
                    m[q][k] = s * pk + c * qk;
                    const double vp = v[k][p];
                    const double vq = v[k][q];
                    v[k][p] = c * vp - s * vq;
                    v[k][q] = s * vp + c * vq;
                }
            }
        Axes axes;
        for (std::size_t axis = 0; axis < 3; ++axis)
            axes[axis] = {v[0][axis], v[1][axis], v[2][axis]};
        return axes;
    }
};

/// From where to where triangles reach along three axes.
struct Extent
{
    std::array<double, 3> low{};
    std::array<double, 3> high{};

    Extent(std::span<const Triangle> triangles, const Axes& axes, const Vector& origin)
    {
        low.fill(std::numeric_limits<double>::max());
        high.fill(std::numeric_limits<double>::lowest());
        for (const Triangle& triangle : triangles)
            for (const FloatPoint& corner : triangle)
                for (std::size_t axis = 0; axis < 3; ++axis)
                {
                    const double place = Dot(axes[axis], Vector(corner) - origin);
                    low[axis] = std::min(low[axis], place);
                    high[axis] = std::max(high[axis], place);
                }
    }
    void Add(const Extent& other) noexcept
    {
        for (std::size_t axis = 0; axis < 3; ++axis)
        {
            low[axis] = std::min(low[axis], other.low[axis]);
            high[axis] = std::max(high[axis], other.high[axis]);
        }
    }
};

Extent MeasureExtent(std::span<const Triangle> triangles, const Axes& axes, const Vector& origin)
{
    if (triangles.size() < WorthAThread)
        return {triangles, axes, origin};
    Extent first({}, axes, origin);
    Extent second = first;
    const std::size_t half = triangles.size() / 2;
    DoBoth([&] { first = MeasureExtent(triangles.first(half), axes, origin); },
           [&] { second = MeasureExtent(triangles.subspan(half), axes, origin); });
    first.Add(second);
    return first;
}

/// A box as a node stores it.
struct Box
{
    FloatPoint centre;
    std::array<FloatPoint, 3> axes;
    std::array<float, 3> halfSize{};

    /// The smallest with these axes. Sizes are those of the rounded box, so nothing sticks out.
    Box(std::span<const Triangle> triangles, const Axes& directions, const Vector& origin)
        : axes{FloatPoint(directions[0]), FloatPoint(directions[1])}
    {
        axes[2] = Cross(axes[0], axes[1]);
        const Axes exact = {Vector(axes[0]), Vector(axes[1]), Vector(axes[2])};
        const auto [low, high] = MeasureExtent(triangles, exact, origin);
        Vector middle;
        for (std::size_t axis = 0; axis < 3; ++axis)
            middle = middle + (low[axis] + high[axis]) / 2 * exact[axis];
        centre = FloatPoint(middle);
        for (std::size_t axis = 0; axis < 3; ++axis)
        {
            const double place = Dot(exact[axis], Vector(centre));
            halfSize[axis] = std::nextafter(static_cast<float>(std::max(high[axis] - place, place - low[axis])),
                                            std::numeric_limits<float>::max());
        }
    }

    [[nodiscard]] float GetSurface() const noexcept
    {
        return halfSize[0] * halfSize[1] + halfSize[1] * halfSize[2] + halfSize[2] * halfSize[0];
    }

    void Store(BoxNode& node, std::size_t place, BoxContent content) const noexcept
    {
        for (std::size_t axis = 0; axis < 3; ++axis)
        {
            node.centre[axis][place] = GetCoordinate(centre, axis);
            node.axes[0][axis][place] = GetCoordinate(axes[0], axis);
            node.axes[1][axis][place] = GetCoordinate(axes[1], axis);
            node.halfSize[axis][place] = halfSize[axis];
        }
        node.radius[place] =
            std::nextafter(std::hypot(halfSize[0], halfSize[1], halfSize[2]), std::numeric_limits<float>::max());
        node.contents[place] = content;
    }
};

constexpr Axes PlainAxes = {Vector{1, 0, 0}, Vector{0, 1, 0}, Vector{0, 0, 1}};

/// Lies in the plane of the triangle, along its longest edge.
Axes GetAxes(const Triangle& triangle) noexcept
{
    const Vector edge = Vector(triangle[0]) - Vector(triangle[2]);
    const double length = GetLength(edge);
    if (length == 0)
        return PlainAxes;
    const Vector along = (1 / length) * edge;
    Vector normal = Cross(Vector(triangle[1]) - Vector(triangle[0]), Vector(triangle[2]) - Vector(triangle[1]));
    if (GetLength(normal) <= 1e-12 * length * length)
        normal = Cross(along, std::abs(along.x) < 0.7 ? Vector{1, 0, 0} : Vector{0, 1, 0});
    const Vector across = Cross(normal, along);
    return {along, (1 / GetLength(across)) * across, (1 / GetLength(normal)) * normal};
}

class Fitter
{
public:
    Fitter(std::span<const Triangle> triangles, const Vector& origin) : m_triangles(triangles), m_origin(origin)
    {
        if (triangles.empty())
            return;
        m_nodes.resize(1 + CountNodes(triangles.size()), GetEmptyNode());
        FitBox({0, 0}, 1, 0, triangles.size());
    }

    [[nodiscard]] std::vector<BoxNode> TakeNodes() noexcept { return std::move(m_nodes); }

private:
    static BoxNode GetEmptyNode() noexcept
    {
        BoxNode node;
        for (BoxNode::Row& sizes : node.halfSize)
            sizes.fill(BoxNode::UnusedSize);
        return node;
    }

    struct Place
    {
        std::size_t node;
        std::size_t lane;
    };

    /// Makes one box, and all within it.
    /// @param inner the first of the nodes that are for it alone
    Spread FitBox(const Place& place, std::size_t inner, std::size_t first, std::size_t count)
    {
        const std::span<const Triangle> own = m_triangles.subspan(first, count);
        Spread spread;
        if (count == 1)
        {
            for (const FloatPoint& corner : own[0])
                spread.Add(Vector(corner) - m_origin);
            Box(own, GetAxes(own[0]), m_origin).Store(m_nodes[place.node], place.lane, BoxContent::OfTriangle(first));
            return spread;
        }
        const Division division(count);
        std::array<Spread, BoxNode::Width> spreads;
        DoEach(count,
               division.count,
               [&](std::size_t part)
               {
                   spreads[part] = FitBox({inner, part},
                                          inner + 1 + part * division.GetNodesOfFull(),
                                          first + part * division.full,
                                          division.GetSize(part, count));
               });
        for (std::size_t part = 0; part < division.count; ++part) // in this order, so that rounding is always the same
            spread.Add(spreads[part]);
        const Box plain(own, PlainAxes, m_origin);
        const Box turned(own, spread.GetAxes(), m_origin);
        (turned.GetSurface() < plain.GetSurface() ? turned : plain)
            .Store(m_nodes[place.node], place.lane, BoxContent::OfNode(inner));
        return spread;
    }

    std::span<const Triangle> m_triangles;
    Vector m_origin;
    std::vector<BoxNode> m_nodes;
};

}

std::vector<std::uint32_t> ArrangeTriangles(std::span<const Triangle> triangles)
{
    std::vector<Item> items;
    items.reserve(triangles.size());
    for (const Triangle& triangle : triangles)
    {
        const auto [x, y, z] = std::array{triangle[0], triangle[1], triangle[2]};
        items.push_back({(1.0F / 3) * (x + y + z), static_cast<std::uint32_t>(items.size())});
    }
    Arrange(items, items.size(), 1);
    std::vector<std::uint32_t> order;
    order.reserve(items.size());
    for (const Item& item : items)
        order.push_back(item.triangle);
    return order;
}

std::vector<BoxNode> FitBoxes(std::span<const Triangle> triangles, const Vector& origin)
{
    return Fitter(triangles, origin).TakeNodes();
}

}
