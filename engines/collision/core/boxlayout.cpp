/*
 * Sorts triangles so that neighbours stand together, and builds nested boxes over them.
 * ArrangeTriangles cuts the list by the middles of the triangles. FitBoxes takes the triangles in
 * that order and works from single ones upwards, each box passing its sums and extent on to the
 * one around it. Division alone decides how many triangles go below each box: arranging, counting
 * nodes, fitting and measuring all derive their ranges or node numbers from it, and would no
 * longer match if one of them divided in its own way.
 */
#include <engines/collision/core/boxlayout.h>

#include <engines/collision/core/sidebyside.h>
#include <engines/collision/core/splitting.h>

#include <algorithm>
#include <bit>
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
        // Ends at the smallest power of the width with which one node is enough. 100 triangles
        // give 64, hence two boxes with 64 and 36 triangles. For two triangles or more, full stays
        // below their number, so there are at least two boxes and the recursions over them come to
        // an end.
        while (full * BoxNode::Width < triangles)
            full *= BoxNode::Width;
        count = (triangles + full - 1) / full;
    }
    // The part must be below count, or the unsigned subtraction wraps around.
    [[nodiscard]] std::size_t GetSize(std::size_t part, std::size_t triangles) const noexcept
    {
        return std::min(full, triangles - part * full);
    }
    /// How many nodes there are below a box that is full.
    [[nodiscard]] std::size_t GetNodesOfFull() const noexcept { return (full - 1) / (BoxNode::Width - 1); }

    // Stands before count, which is computed from it.
    std::size_t full = 1;
    std::size_t count;
};

/// How many nodes there are below a box around so many triangles.
std::size_t CountNodes(std::size_t triangles) noexcept
{
    if (triangles <= 1)
        return 0;
    // For 100 triangles: this node, 9 below the full box of 64, and 6 below the box of 36, which
    // makes 16.
    const Division division(triangles);
    const std::size_t last = division.count - 1;
    return 1 + last * division.GetNodesOfFull() + CountNodes(division.GetSize(last, triangles));
}

/// Cuts across the longest side until each part holds one box, then goes on within the parts.
void Arrange(std::span<Item> items, std::size_t full, std::size_t count)
{
    if (items.size() <= 1)
        return;
    // These items belong to one box, so they are divided anew for the node below it.
    // ArrangeTriangles starts here as well, with all items as one box.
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
    // The middles decide, not the corners. Of equal sides the first is taken.
    const std::size_t axis = size.x >= size.y && size.x >= size.z ? 0 : size.y >= size.z ? 1 : 2;
    // The cut falls on a whole number of full boxes, so only the right side can end in one that
    // isn't full. With two boxes of 64 and 36 it comes after 64 items. Count is at least 2 here,
    // so neither side is empty.
    const std::size_t left = (count + 1) / 2;
    const std::size_t cut = left * full;
    Split(items, cut, axis);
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
    // A corner counts once for each triangle that has it, whatever the size of the triangle.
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
        // Sums can be joined without going over the points again, which is how a box gets its
        // spread from those within it.
        count += other.count;
        sum = sum + other.sum;
        for (std::size_t i = 0; i < products.size(); ++i)
            products[i] += other.products[i];
    }

    /// The axes of the ellipsoid that the points fill, by Jacobi's rotations.
    [[nodiscard]] Axes GetAxes() const noexcept
    {
        // Needs at least one point. The matrix holds the mean products less the products of the
        // means; only its upper half is computed and then mirrored, as the rotations below work on
        // full rows and columns.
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
                // An entry this small next to its diagonal no longer matters. This also keeps a 0
                // out of the division below, as 0 passes the test even when the diagonal is 0.
                if (std::abs(m[p][q]) <= 1e-9 * (std::abs(m[p][p]) + std::abs(m[q][q])))
                    continue;
                // The rotation that makes m[p][q] vanish, by the smaller of the two possible
                // angles. With 2 on the diagonal and 1 beside it, theta is 0, t is 1 and the angle
                // 45 degrees, which leaves 1 and 3 on the diagonal and 0 beside it.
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
                // The rows may only follow once all columns are done, since they read the new
                // values. The columns of v take the same rotation and so end up as the axes, in no
                // order of size.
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

    Extent() noexcept
    {
        // Inside out, so that the first point sets both ends. Without points it stays so, and any
        // other extent holds it.
        low.fill(std::numeric_limits<double>::max());
        high.fill(std::numeric_limits<double>::lowest());
    }
    Extent(std::span<const Triangle> triangles, const Axes& axes, const Vector& origin) noexcept : Extent()
    {
        Add(triangles, axes, origin);
    }

    void Add(std::span<const Triangle> triangles, const Axes& axes, const Vector& origin) noexcept
    {
        for (const Triangle& triangle : triangles)
            for (const FloatPoint& corner : triangle)
                for (std::size_t axis = 0; axis < 3; ++axis)
                {
                    // Places are counted from the origin, as the centres of the boxes are.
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
    [[nodiscard]] bool Holds(const Extent& other, double tolerance) const noexcept
    {
        for (std::size_t axis = 0; axis < 3; ++axis)
            if (other.low[axis] < low[axis] - tolerance || other.high[axis] > high[axis] + tolerance)
                return false;
        return true;
    }
};

/// For a number that isn't below 0.
float RoundUp(float number) noexcept
{
    // The next float has the next bit pattern: 1 becomes about 1.00000012, and 0 the smallest
    // number above it. Conversion to float is off by half such a step at most, so one step makes
    // up for it.
    return std::bit_cast<float>(std::bit_cast<std::uint32_t>(number) + 1);
}

/// A box as a node stores it.
struct Box
{
    FloatPoint centre;
    std::array<FloatPoint, 3> axes;
    std::array<float, 3> halfSize{};

    /// The smallest with these axes. Sizes are those of the rounded box, so nothing sticks out.
    /// @param measure gets the extent along the rounded axes
    template <class Measure>
    Box(const Axes& directions, const Measure& measure) : axes{FloatPoint(directions[0]), FloatPoint(directions[1])}
    {
        // A node stores two axes only, and whoever reads it gets the third in this way. It must
        // therefore come from the rounded ones, before anything is measured.
        axes[2] = Cross(axes[0], axes[1]);
        const Axes exact = {Vector(axes[0]), Vector(axes[1]), Vector(axes[2])};
        const Extent extent = measure(exact);
        const auto& [low, high] = extent;
        Vector middle;
        for (std::size_t axis = 0; axis < 3; ++axis)
            middle = middle + (low[axis] + high[axis]) / 2 * exact[axis];
        centre = FloatPoint(middle);
        for (std::size_t axis = 0; axis < 3; ++axis)
        {
            // The centre has moved by rounding, so each half size is taken anew from where it is
            // now, towards the farther end. An extent from 1 to 4 with its centre at 2.6 instead
            // of 2.5 gets 1.6, not 1.5.
            const double place = Dot(exact[axis], Vector(centre));
            halfSize[axis] = RoundUp(static_cast<float>(std::max(high[axis] - place, place - low[axis])));
        }
    }

    [[nodiscard]] float GetSurface() const noexcept
    {
        // An eighth of the surface, which is enough to compare boxes.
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
        // The distance from the centre to a corner of the box, so the ball of this radius is
        // around all of it.
        node.radius[place] = RoundUp(std::hypot(halfSize[0], halfSize[1], halfSize[2]));
        node.contents[place] = content;
    }
};

constexpr Axes PlainAxes = {Vector{1, 0, 0}, Vector{0, 1, 0}, Vector{0, 0, 1}};

/// Lies in the plane of the triangle, along its longest edge.
Axes GetAxes(const Triangle& triangle) noexcept
{
    // Relies on the longest edge running from the last corner to the first. If even that has no
    // length, all corners are the same point and any axes will do.
    const Vector edge = Vector(triangle[0]) - Vector(triangle[2]);
    const double length = GetLength(edge);
    if (length == 0)
        return PlainAxes;
    const Vector along = (1 / length) * edge;
    Vector normal = Cross(Vector(triangle[1]) - Vector(triangle[0]), Vector(triangle[2]) - Vector(triangle[1]));
    // The corners lie in a line, so the normal says nothing and any direction across the edge
    // serves. The plain axis must not be nearly parallel to the edge: x is taken while the edge
    // has less than 0.7 of it, and otherwise at most about 0.714 is left for y.
    if (GetLength(normal) <= 1e-12 * length * length)
        normal = Cross(along, std::abs(along.x) < 0.7 ? Vector{1, 0, 0} : Vector{0, 1, 0});
    const Vector across = Cross(normal, along);
    // A box takes the first two and crosses them, which gives the direction of the normal again.
    // So it is flat across the triangle.
    return {along, (1 / GetLength(across)) * across, (1 / GetLength(normal)) * normal};
}

class Fitter
{
public:
    Fitter(std::span<const Triangle> triangles, const Vector& origin) : m_triangles(triangles), m_origin(origin)
    {
        if (triangles.empty())
            return;
        // All nodes are made at once, since boxes are written side by side and references to nodes
        // are held meanwhile. The first one is extra: it holds only the box around everything. 100
        // triangles make 17 nodes.
        m_nodes.resize(1 + CountNodes(triangles.size()), GetEmptyNode());
        FitBox({0, 0}, 1, 0, triangles.size());
    }

    [[nodiscard]] std::vector<BoxNode> TakeNodes() noexcept { return std::move(m_nodes); }

private:
    static BoxNode GetEmptyNode() noexcept
    {
        BoxNode node;
        // Marks every place as unused until a box is stored there.
        for (BoxNode::Row& sizes : node.halfSize)
            sizes.fill(BoxNode::UnusedSize);
        return node;
    }

    struct Place
    {
        std::size_t node;
        std::size_t lane;
    };

    /// What a box passes on to the one around it.
    struct Content
    {
        Spread spread;
        Extent extent; ///< along the plain axes

        void Add(const Content& other) noexcept
        {
            spread.Add(other.spread);
            extent.Add(other.extent);
        }
    };

    /// Makes one box, and all within it.
    /// @param inner the first of the nodes that are for it alone
    Content FitBox(const Place& place, std::size_t inner, std::size_t first, std::size_t count)
    {
        const std::span<const Triangle> own = m_triangles.subspan(first, count);
        Content content;
        if (count == 1)
        {
            // Counted from the origin, which keeps the products small; far from 0, their
            // differences would drown in rounding.
            for (const FloatPoint& corner : own[0])
                content.spread.Add(Vector(corner) - m_origin);
            content.extent = Extent(own, PlainAxes, m_origin);
            Box(GetAxes(own[0]), [&](const Axes& axes) { return Extent(own, axes, m_origin); })
                .Store(m_nodes[place.node], place.lane, BoxContent::OfTriangle(first));
            return content;
        }
        // Must be the division by which the triangles were arranged, or the boxes would hold
        // triangles that lie far apart.
        const Division division(count);
        std::array<Content, BoxNode::Width> contents;
        // Each part writes its own place in the inner node, its own nodes and its own content, so
        // none waits for another. With 100 triangles the inner node is 1, the first part has nodes
        // 2 to 10 and the second 11 to 16.
        DoEach(count,
               division.count,
               [&](std::size_t part)
               {
                   contents[part] = FitBox({inner, part},
                                           inner + 1 + part * division.GetNodesOfFull(),
                                           first + part * division.full,
                                           division.GetSize(part, count));
               });
        for (std::size_t part = 0; part < division.count; ++part) // in this order, so that rounding is always the same
            content.Add(contents[part]);
        // Plain axes stay the same when rounded, so the extent gathered from the parts can be used
        // as it is.
        const Box plain(PlainAxes, [&](const Axes&) { return content.extent; });
        // Reads the nodes below, so all parts must be finished by now. The turned box is taken
        // only when it is really smaller.
        const Box turned(content.spread.GetAxes(),
                         [&](const Axes& axes) { return Measure(axes, inner, first, count); });
        (turned.GetSurface() < plain.GetSurface() ? turned : plain)
            .Store(m_nodes[place.node], place.lane, BoxContent::OfNode(inner));
        return content;
    }

    /// Leaves out the boxes that can't widen it, once the node below it is there.
    [[nodiscard]] Extent Measure(const Axes& axes, std::size_t node, std::size_t first, std::size_t count) const
    {
        constexpr std::size_t few = 64; // triangles, which are measured in less time than their boxes
        const std::span<const Triangle> own = m_triangles.subspan(first, count);
        if (count <= few)
            return {own, axes, m_origin};
        // Any triangles do for a start; those from all over leave out the most.
        Extent extent;
        // Evenly spread from the first triangle to the last: of 100 triangles it takes 0, 1, 3, 4
        // and so on up to 99.
        for (std::size_t i = 0; i < few; ++i)
            extent.Add(own.subspan(i * (count - 1) / (few - 1), 1), axes, m_origin);
        Widen(extent, axes, node, first, count);
        return extent;
    }

    void Widen(Extent& extent, const Axes& axes, std::size_t number, std::size_t first, std::size_t count) const
    {
        // The same division and node numbers as in FitBox, so that each box is matched with its
        // own triangles.
        const Division division(count);
        const BoxNode& node = m_nodes[number];
        for (std::size_t part = 0; part < division.count; ++part)
        {
            const std::size_t size = division.GetSize(part, count);
            const std::size_t start = first + part * division.full;
            const double tolerance = 4e-6 * double{node.radius[part]}; // more than the boxes are rounded by
            const Extent box = MeasureBox(node, part, axes);
            // The measured box is a little too large, so when it sticks out nowhere, no triangle
            // in it does either.
            if (extent.Holds(box, 0))
                continue;
            // Taking the box instead of its triangles makes the extent slightly too large, but
            // never too small.
            if (extent.Holds(box, tolerance)) // many triangles may lie in one plane, which bounds them all
                extent.Add(box);
            else if (size <= BoxNode::Width)
                extent.Add(m_triangles.subspan(start, size), axes, m_origin);
            else
                Widen(extent, axes, number + 1 + part * division.GetNodesOfFull(), start, size);
        }
    }

    /// A little more than the box reaches.
    static Extent MeasureBox(const BoxNode& node, std::size_t part, const Axes& axes) noexcept
    {
        const auto get = [part](const auto& rows) { return Vector{rows[0][part], rows[1][part], rows[2][part]}; };
        const Vector centre = get(node.centre);
        const Vector first = get(node.axes[0]);
        const Vector second = get(node.axes[1]);
        const Vector third = Cross(first, second);
        const Vector halfSize = get(node.halfSize);
        const double rounding = 1e-6 * double{node.radius[part]};
        Extent extent;
        for (std::size_t axis = 0; axis < 3; ++axis)
        {
            const double middle = Dot(axes[axis], centre);
            // Each half size counts by how far its axis leans towards the measured one. A cube
            // with half size 1 reaches 1.732 along its diagonal.
            const double reach = halfSize.x * std::abs(Dot(axes[axis], first)) +
                                 halfSize.y * std::abs(Dot(axes[axis], second)) +
                                 halfSize.z * std::abs(Dot(axes[axis], third)) + rounding;
            extent.low[axis] = middle - reach;
            extent.high[axis] = middle + reach;
        }
        return extent;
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
        // Floats are enough here, as the middles only decide the order and no box is measured from
        // them.
        const auto [x, y, z] = std::array{triangle[0], triangle[1], triangle[2]};
        items.push_back({(1.0F / 3) * (x + y + z), static_cast<std::uint32_t>(items.size())});
    }
    Arrange(items, items.size(), 1);
    std::vector<std::uint32_t> order;
    order.reserve(items.size());
    // Place i of the result names the triangle that shall stand there.
    for (const Item& item : items)
        order.push_back(item.triangle);
    return order;
}

std::vector<BoxNode> FitBoxes(std::span<const Triangle> triangles, const Vector& origin)
{
    // Expects the triangles in the order from ArrangeTriangles, each starting at its longest edge.
    // The origin should lie amid them, since centres are stored as floats counted from it. Without
    // triangles there are no nodes.
    return Fitter(triangles, origin).TakeNodes();
}

}
