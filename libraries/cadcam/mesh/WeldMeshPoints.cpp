/*
 * Unites the points of a mesh that are one at the given precision and points its triangles to what
 * is left. The points in use are gathered in the order of their first use, numbered by a
 * PointWelder, and put back together with the changed triangles and the old normals. Points that
 * no triangle uses are dropped. The mesh stays untouched until the last step, so an exception from
 * the welder leaves it as it was.
 */
#include <cadcam/mesh/welding.h>

#include <cadcam/mesh/PointWelder.h>

namespace cadcam
{

void WeldMeshPoints(vxTMesh<float>& mesh, float precision)
{
    const std::vector<vxTPoint3d<float>>& points = mesh.GetPoints();
    std::vector<MeshTriangle<float>> triangles = mesh.GetTriangles();

    // Each point is looked up once, however many triangles have it.
    constexpr std::uint32_t Unused = 0;
    std::vector<std::uint32_t> places(points.size(), Unused); // counted from 1, in the order of the first use
    std::vector<vxTPoint3d<float>> usedPoints;
    usedPoints.reserve(points.size());
    for (const MeshTriangle<float>& triangle : triangles)
        for (const std::uint32_t point : triangle.points)
            if (places[point] == Unused)
            {
                usedPoints.push_back(points[point]);
                places[point] = static_cast<std::uint32_t>(usedPoints.size());
            }

    // A guess that four used points become one; the welder grows if more remain.
    PointWelder welder(precision, usedPoints.size() / 4);
    const std::vector<std::uint32_t> indices = welder.GetIndices(usedPoints);
    // Two steps lead to the new number: if point 7 was the third in use, places[7] is 3 and
    // indices[2] holds it.
    for (MeshTriangle<float>& triangle : triangles)
        for (std::uint32_t& point : triangle.points)
            point = indices[places[point] - 1];
    mesh.Replace(welder.TakePoints(), std::move(triangles), mesh.GetNormals());
}

} // namespace cadcam
