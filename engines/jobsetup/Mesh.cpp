/*
 * Converts a mesh of floats into one of doubles, in the same units.
 */
#include <engines/jobsetup/Mesh.h>

#include <algorithm>
#include <iterator>

namespace vxJobSetup
{
namespace
{

cadcam::vxTPoint3d<double> ToDouble(const cadcam::vxTPoint3d<float>& point)
{
    return {point.x, point.y, point.z};
}

std::vector<cadcam::vxTPoint3d<double>> ToDouble(const std::vector<cadcam::vxTPoint3d<float>>& points)
{
    std::vector<cadcam::vxTPoint3d<double>> same;
    same.reserve(points.size());
    std::ranges::transform(points, std::back_inserter(same), [](const auto& point) { return ToDouble(point); });
    return same;
}

} // namespace

cadcam::vxTMesh<double> ToDouble(const cadcam::vxTMesh<float>& mesh)
{
    std::vector<cadcam::MeshTriangle<double>> triangles;
    triangles.reserve(mesh.GetNumberOfTriangles());
    // Points and normals keep their order in the new lists, so the triangles' references to them
    // are taken over unchanged.
    for (const cadcam::MeshTriangle<float>& triangle : mesh.GetTriangles())
        triangles.push_back({triangle.points, triangle.normals, ToDouble(triangle.normal)});

    cadcam::vxTMesh<double> same(mesh.GetUnits());
    same.Replace(ToDouble(mesh.GetPoints()), std::move(triangles), ToDouble(mesh.GetNormals()));
    return same;
}

} // namespace vxJobSetup
