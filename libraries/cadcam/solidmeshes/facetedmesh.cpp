/*
 * Turns a surface of many-cornered faces into a welded triangle mesh. Faces are split into
 * triangles, near points are joined, triangles that collapse are dropped, and the points still in
 * use are numbered anew. All this happens in double; the copy into float comes last, so neither
 * the welding nor the computing of normals works with its rounding.
 */
#include <cadcam/solidmeshes/facetedmesh.h>

#include <cadcam/mesh/checkcoordinates.h>

#include <limits>
#include <utility>

namespace cadcam
{
namespace
{

using Triangle = MeshTriangle<double>;

std::vector<Triangle> MakeTriangles(const std::vector<FacetedSurface::Face>& faces)
{
    std::vector<Triangle> triangles;
    // A fan around the first corner, which keeps the direction of the face: 0, 1, 2, 3 gives (0,
    // 1, 2) and (0, 2, 3). Faces with fewer than three corners give nothing.
    for (const FacetedSurface::Face& face : faces)
        for (std::size_t corner = 2; corner < face.size(); ++corner)
            triangles.push_back({.points = {face[0], face[corner - 1], face[corner]}, .normal = {}});
    return triangles;
}

bool HasLostCorner(const Triangle& triangle)
{
    const auto& [a, b, c] = triangle.points;
    return a == b || b == c || c == a;
}

/// Numbers the points that the triangles use from 0, and returns only those.
std::vector<vxTPoint3d<double>> TakeUsedPoints(const std::vector<vxTPoint3d<double>>& points,
                                               std::vector<Triangle>& triangles)
{
    constexpr auto Unused = std::numeric_limits<std::uint32_t>::max();
    std::vector<std::uint32_t> newIndices(points.size(), Unused);
    std::vector<vxTPoint3d<double>> used;
    for (Triangle& triangle : triangles)
        for (std::uint32_t& point : triangle.points)
        {
            std::uint32_t& newIndex = newIndices[point];
            if (newIndex == Unused)
            {
                newIndex = static_cast<std::uint32_t>(used.size());
                used.push_back(points[point]);
            }
            point = newIndex;
        }
    return used;
}

} // namespace

void FacetedSurface::Append(const FacetedSurface& other)
{
    // Taken before the points are added, as it is what the other's corners move by: with 8 points
    // here, its corner 2 becomes 10.
    const auto pointsBefore = static_cast<std::uint32_t>(points.size());
    points.insert(points.end(), other.points.begin(), other.points.end());
    for (const Face& face : other.faces)
        for (std::uint32_t& corner : faces.emplace_back(face))
            corner += pointsBefore;
}

vxTMesh<float> CreateFacetedMesh(const FacetedSurface& surface, measures::vxMeasurable::Units units)
{
    CheckCoordinates(surface.points);
    // Only points that faces use count, so a stray one far away can't raise the distance for
    // welding.
    vx3dBoundingBox<double> box;
    for (const FacetedSurface::Face& face : surface.faces)
        for (const std::uint32_t corner : face)
            box.Extend(surface.points[corner]);

    const double nearness = 1e-9 * GetLength(box.max - box.min);
    vxContainerMeshDefines<double> loose(nearness);
    loose.Replace(surface.points, MakeTriangles(surface.faces), {});
    vxTMesh<double> mesh(units);
    mesh.SetWelded(loose, nearness);
    std::vector<Triangle> triangles = mesh.GetTriangles();
    // Has to follow the welding, since only then do joined points share an index.
    std::erase_if(triangles, HasLostCorner);
    std::vector<vxTPoint3d<double>> points = TakeUsedPoints(mesh.GetPoints(), triangles);
    mesh.Replace(std::move(points), std::move(triangles), {});
    mesh.ComputeTriangleNormals();

    vxTMesh<float> result(units);
    mesh.CopyInto(result);
    return result;
}

} // namespace cadcam
