/*
 * Looks along a line, so that it becomes one point of a plane, and takes a triangle as hit when
 * its flattened corners surround that point. MakeFrame spans the plane, and Intersect tests one
 * triangle in it and works out the place of the hit. CalculateRayMeshIntersections asks Intersect
 * about each triangle, ParallelRays only about those that its TriangleGrid names for the line.
 * Both use the same frame and the same test, so their hits agree.
 */
#include <cadcam/mesh/ParallelRays.h>

#include <cadcam/values/vectors.h>

#include <misc/core/vxException.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>
#include <optional>

namespace cadcam
{
namespace
{

using Point = vxTPoint3d<float>;
using ExactPoint = vxTPoint3d<double>;

constexpr float LeastSquare = 1e-6F;

float GetLargestCoordinate(const Point& point)
{
    return std::max({std::abs(point.x), std::abs(point.y), std::abs(point.z)});
}

float GetLargestCoordinate(const std::vector<Point>& points)
{
    float largest = 0;
    for (const Point& point : points)
        largest = std::max(largest, GetLargestCoordinate(point));
    return largest;
}

RayFrame MakeFrame(const Point& direction)
{
    // Squared in double, since the square of 1e20 would overflow a float. The negated test also
    // turns away a direction with a NaN.
    const double square = GetSquaredLength(ExactPoint(direction));
    if (!(square > LeastSquare && std::isfinite(square)))
        throw misc::vxException(0, u"Can`t use zero ray vector");

    const Point along = GetNormalized(direction);
    // Any axis not parallel to the direction will do. For (0, 0, 2) along is (0, 0, 1), across (0,
    // 1, 0) and upright (1, 0, 0); for (1, 0, 0) this product is zero and the y axis takes over.
    Point across = Cross(along, Point{1, 0, 0});
    if (GetSquaredLength(across) <= LeastSquare)
        across = Cross(along, Point{0, 1, 0});
    across = GetNormalized(across);
    return {along, across, GetNormalized(Cross(across, along))};
}

/// Where the point is seen by who looks along the direction.
vxTPoint2d<float> Project(const Point& point, const RayFrame& frame)
{
    return {Dot(point, frame.across), Dot(point, frame.upright)};
}

TriangleGrid MakeGrid(const vxTMesh<float>& mesh, const RayFrame& frame)
{
    std::vector<vxTPoint2d<float>> places;
    places.reserve(mesh.GetPoints().size());
    for (const Point& point : mesh.GetPoints())
        places.push_back(Project(point, frame));
    return {places, mesh.GetTriangles()};
}

/// Whether the origin of the plane lies in the triangle or on its border. Products of floats are exact in double, so
/// that triangles with a common edge always agree about which of them it is in.
bool IsOriginInside(const std::array<vxTPoint2d<float>, 3>& corners)
{
    const auto getSide = [&](std::size_t from, std::size_t to)
    { return Cross(vxTPoint2d<double>{corners[from].x, corners[from].y}, {corners[to].x, corners[to].y}); };
    // The corners (-1, -1), (1, -1) and (0, 1) give 2, 1 and 1, so the origin is inside. In the
    // opposite order all three would be negative, hence the two tests.
    const std::array sides = {getSide(0, 1), getSide(1, 2), getSide(2, 0)};
    const bool isLeftOfAll = std::ranges::all_of(sides, [](double side) { return side >= 0; });
    const bool isRightOfAll = std::ranges::all_of(sides, [](double side) { return side <= 0; });
    return isLeftOfAll != isRightOfAll; // both only when the triangle is seen as a line
}

std::optional<RayMeshHit> Intersect(const Point& origin, const RayFrame& frame, const MeshTriangle<float>& triangle,
                                    const std::vector<Point>& points)
{
    std::array<vxTPoint2d<float>, 3> corners;
    for (std::size_t corner = 0; corner < 3; ++corner)
    {
        // The origin is subtracted first, so that the line stands at (0, 0), where IsOriginInside
        // looks for it.
        const Point seen = points[triangle.points[corner]] - origin;
        corners[corner] = {Dot(seen, frame.across), Dot(seen, frame.upright)};
    }
    const auto& [a, b, c] = corners;
    // A triangle wholly on one side of an axis is dropped before any products are needed. The
    // comparisons are strict, so that one whose border touches the line stays in.
    if ((a.x < 0 && b.x < 0 && c.x < 0) || (a.x > 0 && b.x > 0 && c.x > 0) || (a.y < 0 && b.y < 0 && c.y < 0) ||
        (a.y > 0 && b.y > 0 && c.y > 0) || !IsOriginInside(corners) || triangle.normal == Point())
        return std::nullopt;

    const Point normal = GetNormalized(triangle.normal);
    const float slope = Dot(frame.along, normal);
    if (!(std::abs(slope) > 1e-6F))
        return std::nullopt;
    // Signed, and negative behind the origin. From (0, 0, 5) along (0, 0, -1) to a triangle at z =
    // 2 with the normal (0, 0, 1) it is -3 / -1 = 3, which leads to z = 2.
    const float distance = Dot(points[triangle.points[0]] - origin, normal) / slope;
    return RayMeshHit{origin + distance * frame.along, normal};
}

} // namespace

std::vector<RayMeshHit> CalculateRayMeshIntersections(const vxTPoint3d<float>& origin,
                                                      const vxTPoint3d<float>& direction, const vxTMesh<float>& mesh)
{
    const RayFrame frame = MakeFrame(direction);
    const std::vector<Point>& points = mesh.GetPoints();
    std::vector<RayMeshHit> hits;
    for (const MeshTriangle<float>& triangle : mesh.GetTriangles())
        if (const auto hit = Intersect(origin, frame, triangle, points))
            hits.push_back(*hit);
    return hits;
}

// Members are initialised in the order of their declaration, and the grid is made from the mesh
// and the frame, so both must stay declared before it.
ParallelRays::ParallelRays(const vxTMesh<float>& mesh, const vxTPoint3d<float>& direction)
    : m_mesh(mesh),
      m_frame(MakeFrame(direction)),
      m_largestCoordinate(GetLargestCoordinate(mesh.GetPoints())),
      m_grid(MakeGrid(m_mesh, m_frame))
{
}

std::vector<RayMeshHit> ParallelRays::CalculateIntersections(const vxTPoint3d<float>& origin) const
{
    // Rounding may take a line into a triangle beside it. No place is off by more than some units in the last digit.
    constexpr float Rounding = 16 * std::numeric_limits<float>::epsilon();
    // About 0.004 when mesh and origin both reach out to 1000. A wider margin costs only time,
    // since Intersect drops what isn't hit; a narrower one could lose hits.
    const float margin = Rounding * (m_largestCoordinate + GetLargestCoordinate(origin));
    const vxTPoint2d<float> place = Project(origin, m_frame);
    const auto near =
        m_grid.Find({place - vxTPoint2d<float>{margin, margin}, place + vxTPoint2d<float>{margin, margin}});

    const std::vector<Point>& points = m_mesh.GetPoints();
    const std::vector<MeshTriangle<float>>& triangles = m_mesh.GetTriangles();
    std::vector<RayMeshHit> hits;
    for (const std::uint32_t index : near)
        if (const auto hit = Intersect(origin, m_frame, triangles[index], points))
            hits.push_back(*hit);
    return hits;
}

} // namespace cadcam
