/*
 * Finds the shape a stock had before cutting, trying meshes that have triangles before files saved
 * beside the geometry.
 */
#include <rovan/verification/stock/UncutStock.h>

#include <misc/files/filesystem.h>
#include <misc/files/vxFileName.h>

namespace rovan
{
namespace
{

bool HasTriangles(const TargetGroup::Mesh& mesh)
{
    return mesh && mesh->GetNumberOfTriangles() > 0;
}

/// Empty when there is none.
misc::vxstring FindSavedStock(const mkdPolygonalGeometry& object)
{
    if (object.GetGeometryFileName().empty())
        return {};
    // The saved stock is sought in the folder of the geometry file, under its name with the ending
    // .wp.
    const misc::vxFileName meshFile(object.GetGeometryFileName(), false);
    const misc::vxstring path = meshFile.GetFolder() + meshFile.GetName() + u".wp";
    return misc::FileExists(path) ? path : misc::vxstring();
}

} // namespace

UncutStock FindUncutStock(VerifiedSimulation& simulation, const TargetGroup& group)
{
    if (const TargetGroup::Mesh mesh = simulation.GetShownStocks().GetUncutMesh(*group.stock); HasTriangles(mesh))
        return {mesh, {}};
    if (group.initialStock && HasTriangles(group.initialStock->GetMesh()))
        return {group.initialStock->GetMesh(), {}};
    // Reached only when neither mesh has triangles. If no file is found either, both members stay
    // empty and Exists() is false.
    misc::vxstring file = FindSavedStock(*group.stock);
    if (file.empty() && group.initialStock)
        file = FindSavedStock(*group.initialStock);
    return {{}, std::move(file)};
}

} // namespace rovan
