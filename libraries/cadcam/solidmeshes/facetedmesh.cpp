#include <cadcam/solidmeshes/facetedmesh.h>

#include <cadcam/mesh/checkcoordinates.h>

namespace cadcam
{
namespace
{

using Triangle = MeshTriangle<double>;

std::vector<Triangle> MakeTriangles(const std::vector<FacetedSurface::Face>& faces)
{
    std::vector<Triangle> triangles;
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

} // namespace

void FacetedSurface::Append(const FacetedSurface& other)
{
    const auto pointsBefore = static_cast<std::uint32_t>(points.size());
    points.insert(points.end(), other.points.begin(), other.points.end());
    for (const Face& face : other.faces)
        for (std::uint32_t& corner : faces.emplace_back(face))
            corner += pointsBefore;
}

vxTMesh<float> CreateFacetedMesh(const FacetedSurface& surface, measures::vxMeasurable::Units units)
{
    CheckCoordinates(surface.points);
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
    std::erase_if(triangles, HasLostCorner);
    mesh.Replace(mesh.GetPoints(), std::move(triangles), {});
    mesh.ComputeTriangleNormals();

    vxTMesh<float> result(units);
    mesh.CopyInto(result);
    return result;
}

} // namespace cadcam
