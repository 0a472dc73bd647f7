#include <rovan/machine/revolving/revolvemesh.h>

#include <rovan/machine/revolving/outlinesoflayers.h>

#include <cadcam/solidmeshes/revolvedmesh.h>
#include <cadcam/values/matrices.h>

#include <algorithm>

namespace
{

using Point = cadcam::vxTPoint3d<double>;

/// The mesh as seen from the axis, which is z there.
cadcam::vxTMesh<double> LayAlongZ(const cadcam::vxTMesh<float>& mesh, const TurningAxis& axis)
{
    const auto turn = cadcam::RotationMatrixBetweenVectors<double>(Point(axis.direction), {0, 0, 1});
    std::vector<Point> points;
    points.reserve(mesh.GetPoints().size());
    for (const auto& point : mesh.GetPoints())
        points.emplace_back(Point(point) - Point(axis.centre)).Transform(turn);
    std::vector<cadcam::MeshTriangle<double>> triangles;
    triangles.reserve(mesh.GetNumberOfTriangles());
    for (const auto& triangle : mesh.GetTriangles())
        triangles.push_back({.points = triangle.points, .normal = {}});
    return {std::move(points), std::move(triangles), mesh.GetUnits()};
}

double ChooseStep(const cadcam::vxTMesh<double>& mesh)
{
    const auto& box = mesh.GetBoundingBox();
    const double size = (box.GetSizeX() + box.GetSizeY() + box.GetSizeZ()) / 3;
    const double millimetre = mesh.GetUnits() == measures::vxUnitsFactory::Inch ? 1 / 25.4 : 1;
    return std::min(size / 250, 4 * millimetre);
}

/// Rings of the mesh have their corners on the circle, and their sides a little within it. A bore narrower than that is
/// none.
void AddRoomForSides(SweptLayers& layers, double step)
{
    for (SweptLayers::Ranges& ranges : layers.layers)
        for (auto& [min, max] : ranges)
        {
            const double room = std::min(step / 12, max / 20);
            max += room;
            if (min < room)
                min = 0;
        }
}

} // namespace

cadcam::vxTMesh<float> RevolveMesh(const cadcam::vxTMesh<float>& mesh, const TurningAxis& axis)
{
    cadcam::vxTMesh<float> swept(mesh.GetUnits());
    const cadcam::vxTMesh<double> turning = LayAlongZ(mesh, axis);
    const double step = ChooseStep(turning);
    if (!turning.GetBoundingBox().IsInitialized() || step <= 0)
        return swept;
    // Places come as floats, so that faces across the axis seem a little tilted.
    const double precision = 1e-5 * GetBoundingBoxDiagonal(turning.GetBoundingBox());
    SweptLayers layers = SweepMesh(turning, step, precision);
    AddRoomForSides(layers, step);
    for (const LayerOutline& outline : GetOutlines(layers, precision))
        swept.Append(
            cadcam::CreateRevolvedMesh<float>(outline.points, step, mesh.GetUnits(), {.isInsideOut = outline.isHole}));
    swept.Transform(cadcam::RotationMatrixBetweenVectors<float>({0, 0, 1}, axis.direction, axis.centre));
    return swept;
}
