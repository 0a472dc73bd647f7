#pragma once

#include <cadcam/mesh/vxTMesh.h>

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <map>
#include <utility>
#include <vector>

/// Whether a mesh is a solid.
namespace tests
{

/// Positive for a closed mesh that faces outwards.
template <class T>
double GetVolume(const cadcam::vxTMesh<T>& mesh)
{
    using Point = cadcam::vxTPoint3d<double>;
    if (mesh.GetPoints().empty())
        return 0;
    const Point origin(mesh.GetPoints().front()); // nearby, so that the parts don't cancel out
    const auto getPoint = [&](std::uint32_t index) { return Point(mesh.GetPoints().at(index)) - origin; };
    double volume = 0;
    for (const auto& [points, normals, normal] : mesh.GetTriangles())
        volume += Dot(getPoint(points[0]), Cross(getPoint(points[1]), getPoint(points[2]))) / 6;
    return volume;
}

template <class T>
double GetSurface(const cadcam::vxTMesh<T>& mesh)
{
    double surface = 0;
    for (const auto& triangle : mesh.GetTriangles())
        surface += GetLength(cadcam::vxTPoint3d<double>(triangle.normal)) / 2;
    return surface;
}

/// Whether each edge is used once in each direction. Triangles only have an edge in common when they name the same
/// points: weld a mesh of loose triangles first.
template <class T>
testing::AssertionResult IsClosed(const cadcam::vxTMesh<T>& mesh)
{
    using Edge = std::pair<std::uint32_t, std::uint32_t>;
    std::vector<Edge> edges;
    for (const auto& [points, normals, normal] : mesh.GetTriangles())
        edges.insert(edges.end(), {{points[0], points[1]}, {points[1], points[2]}, {points[2], points[0]}});
    std::ranges::sort(edges);

    const auto fail = [&](const char* fault, const Edge& edge)
    {
        return testing::AssertionFailure() << fault << ": " << testing::PrintToString(mesh.GetPoints().at(edge.first))
                                           << " to " << testing::PrintToString(mesh.GetPoints().at(edge.second));
    };
    if (const auto twice = std::ranges::adjacent_find(edges); twice != edges.end())
        return fail("an edge is used twice in the same direction", *twice);
    for (const Edge& edge : edges)
        if (edge.first == edge.second || !std::ranges::binary_search(edges, Edge(edge.second, edge.first)))
            return fail("an open edge", edge);
    return testing::AssertionSuccess();
}

/// Whether a triangle uses each point.
template <class T>
testing::AssertionResult HasNoLoosePoints(const cadcam::vxTMesh<T>& mesh)
{
    std::vector<char> isUsed(mesh.GetPoints().size());
    for (const auto& triangle : mesh.GetTriangles())
        for (const std::uint32_t point : triangle.points)
            isUsed.at(point) = 1;
    const auto loose = std::ranges::find(isUsed, 0);
    if (loose == isUsed.end())
        return testing::AssertionSuccess();
    return testing::AssertionFailure() << "a loose point: "
                                       << testing::PrintToString(mesh.GetPoints()[loose - isUsed.begin()]);
}

/// Whether the mesh has no holes and no loose points. Unlike closed ones, its bodies may touch each other along edges.
template <class T>
testing::AssertionResult IsWatertight(const cadcam::vxTMesh<T>& mesh)
{
    std::map<std::pair<std::uint32_t, std::uint32_t>, int> edges;
    for (const auto& [points, normals, normal] : mesh.GetTriangles())
        for (std::size_t i = 0; i < 3; ++i)
        {
            const auto [start, end] = std::pair(points[i], points[(i + 1) % 3]);
            edges[std::minmax(start, end)] += start < end ? 1 : -1;
        }
    for (const auto& [edge, balance] : edges)
        if (balance != 0)
            return testing::AssertionFailure()
                   << "an open edge: " << testing::PrintToString(mesh.GetPoints()[edge.first]) << " to "
                   << testing::PrintToString(mesh.GetPoints()[edge.second]);
    return HasNoLoosePoints(mesh);
}

/// Whether the normals of the faces point to where their corners are seen counter-clockwise.
template <class T>
testing::AssertionResult HasRightNormals(const cadcam::vxTMesh<T>& mesh)
{
    using Point = cadcam::vxTPoint3d<double>;
    for (std::size_t index = 0; index < mesh.GetNumberOfTriangles(); ++index)
    {
        const auto getPoint = [&](unsigned corner) { return Point(mesh.GetTriangleVertex(index, corner)); };
        const Point expected = Cross(getPoint(1) - getPoint(0), getPoint(2) - getPoint(0));
        const Point normal(mesh.GetTriangles()[index].normal);
        if (!(Dot(normal, expected) > 0.9 * GetLength(normal) * GetLength(expected)))
            return testing::AssertionFailure()
                   << "triangle " << index << " has the normal " << testing::PrintToString(normal) << " instead of "
                   << testing::PrintToString(expected);
    }
    return testing::AssertionSuccess();
}

/// Whether the mesh is closed, faces outwards, has this volume and no loose points.
template <class T>
testing::AssertionResult IsSolid(const cadcam::vxTMesh<T>& mesh, double volume, double tolerance)
{
    if (testing::AssertionResult closed = IsClosed(mesh); !closed)
        return closed;
    if (testing::AssertionResult right = HasRightNormals(mesh); !right)
        return right;
    if (testing::AssertionResult used = HasNoLoosePoints(mesh); !used)
        return used;
    if (const double found = GetVolume(mesh); !(std::abs(found - volume) <= tolerance))
        return testing::AssertionFailure()
               << "the volume is " << found << " instead of " << volume << " within " << tolerance;
    return testing::AssertionSuccess();
}

} // namespace tests
