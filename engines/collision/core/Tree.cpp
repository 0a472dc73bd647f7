/*
 * Turns a mesh into everything a Tree can tell. The constructor copies the triangles out while
 * checking them, turns some and adds others as FindShells tells, brings them into the order in
 * which the boxes are laid out, and measures them. Only then come the boxes, whose centres are
 * counted from the measured centre, and last the inner sides, for which FindSides gets the tree as
 * far as it is built. Each step reads what earlier ones left in the members, so they can't trade
 * places.
 */
#include <engines/collision/core/Tree.h>

#include <engines/collision/core/boxlayout.h>
#include <engines/collision/core/cavities.h>
#include <engines/collision/core/shells.h>
#include <engines/collision/core/sidebyside.h>

#include <cadcam/mesh/checkcoordinates.h>
#include <misc/core/vxRangeException.h>

#include <algorithm>
#include <bit>
#include <cmath>
#include <iterator>

namespace collision
{
namespace
{

/// The longest edge runs from the last corner to the first.
Triangle StartAtLongestEdge(const Triangle& triangle) noexcept
{
    // Place i holds the edge that ends at corner i. When the edge from corner 0 to corner 1 is the
    // longest, place 1 wins and the corners come out as 1, 2, 0. They are only rotated, so the
    // normal keeps its side.
    std::array<double, 3> lengths{};
    for (std::size_t i = 0; i < 3; ++i)
        lengths[i] = GetSquaredLength(Vector(triangle[i]) - Vector(triangle[(i + 2) % 3]));
    const auto longest = static_cast<std::size_t>(std::ranges::max_element(lengths) - lengths.begin());
    return {triangle[longest], triangle[(longest + 1) % 3], triangle[(longest + 2) % 3]};
}

std::vector<Triangle> CollectTriangles(const cadcam::vxTMesh<float>& mesh)
{
    const auto& points = mesh.GetPoints();
    cadcam::CheckCoordinates(points);
    std::vector<Triangle> triangles;
    triangles.reserve(mesh.GetNumberOfTriangles());
    for (const auto& triangle : mesh.GetTriangles())
    {
        for (const std::uint32_t point : triangle.points)
        {
            // The points are read by these numbers further down, so one past the end must be
            // stopped before.
            if (point >= points.size())
                throw misc::vxIdxRangeException<std::uint64_t>(points.size(), point);
            const auto& [x, y, z] = points[point];
            if (std::max({std::abs(x), std::abs(y), std::abs(z)}) > GreatestCoordinate)
                cadcam::ThrowInfiniteCoordinates();
        }
        triangles.push_back(
            StartAtLongestEdge({points[triangle.points[0]], points[triangle.points[1]], points[triangle.points[2]]}));
    }
    return triangles;
}

} // namespace

Tree::Tree(const cadcam::vxTMesh<float>& mesh) : m_triangles(CollectTriangles(mesh))
{
    Shells shells;
    std::vector<std::uint32_t> order;
    // The parts may run at the same time: each writes a result of its own, and neither changes the
    // triangles.
    const auto prepare = [&](std::size_t part)
    {
        if (part == 0)
            shells = FindShells(mesh);
        else
            order = ArrangeTriangles(m_triangles);
    };
    DoEach(m_triangles.size(), 2, prepare);
    // Swapping the outer corners turns the normal round and leaves the longest edge between the
    // last corner and the first.
    for (const std::uint32_t triangle : shells.turned)
        std::swap(m_triangles[triangle][0], m_triangles[triangle][2]);
    std::ranges::transform(shells.patches, std::back_inserter(m_triangles), StartAtLongestEdge);
    // The order found above doesn't know the patches yet.
    if (!shells.patches.empty())
        order = ArrangeTriangles(m_triangles);
    for (const auto& point : shells.points)
        m_pointsOfSurfaces.emplace_back(point);

    std::vector<Triangle> arranged;
    std::vector<std::uint32_t> shellOf;
    arranged.reserve(order.size());
    shellOf.reserve(order.size());
    for (const std::uint32_t triangle : order)
    {
        arranged.push_back(m_triangles[triangle]);
        shellOf.push_back(shells.shellOf[triangle]);
    }
    m_triangles = std::move(arranged);
    Measure();
    m_nodes = FitBoxes(m_triangles, m_ball.centre);
    const std::vector<std::int8_t> sides = FindSides(*this, shellOf, shells.count);
    for (const std::uint32_t shell : shellOf)
        m_innerSides.push_back(shell == Shells::None ? std::int8_t{0} : sides[shell]);
    m_hasInside = std::ranges::any_of(m_innerSides, [](std::int8_t side) { return side != 0; });
    // A mesh that encloses nothing counts as open, unless it has no triangles.
    m_hasOpenPieces = shells.isOpen || (!m_hasInside && !IsEmpty());
}

void Tree::Measure()
{
    if (m_triangles.empty())
        return;
    Vector low(m_triangles[0][0]);
    Vector high = low;
    for (const Triangle& triangle : m_triangles)
        for (const auto& corner : triangle)
        {
            low = {std::min<double>(low.x, corner.x),
                   std::min<double>(low.y, corner.y),
                   std::min<double>(low.z, corner.z)};
            high = {std::max<double>(high.x, corner.x),
                    std::max<double>(high.y, corner.y),
                    std::max<double>(high.z, corner.z)};
            // The result depends on the order of the triangles, too, so they must have been
            // arranged before.
            for (const float coordinate : {corner.x, corner.y, corner.z})
                m_fingerprint = (m_fingerprint ^ std::bit_cast<std::uint32_t>(coordinate)) * 0x100000001b3;
        }
    m_ball.centre = 0.5 * (low + high);
    m_halfSize = 0.5 * (high - low);
    double squaredRadius = 0;
    for (const Triangle& triangle : m_triangles)
        for (const auto& corner : triangle)
            squaredRadius = std::max(squaredRadius, GetSquaredLength(Vector(corner) - m_ball.centre));
    // For corners at (0, 0, 0), (2, 0, 0) and (0, 2, 0) the centre is (1, 1, 0) and the radius
    // about 1.414. The factor makes up for the rounding of the root.
    m_ball.radius = std::sqrt(squaredRadius) * (1 + 1e-15);
}

} // namespace collision
