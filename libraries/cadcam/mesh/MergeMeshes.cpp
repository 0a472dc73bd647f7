/*
 * Gathers several meshes in one container and welds them into the target in a single step. No
 * pointer may be null.
 */
#include <cadcam/mesh/welding.h>

namespace cadcam
{

void MergeMeshes(std::span<const misc::vxAutoPointer<vxTMesh<double>>> meshes, vxTMesh<double>& target)
{
    std::size_t numberOfPoints = 0;
    std::size_t numberOfTriangles = 0;
    for (const misc::vxAutoPointer<vxTMesh<double>>& mesh : meshes)
    {
        // Every mesh is checked before the target is welded, so one that doesn't fit stops the
        // merge beforehand.
        target.CheckMergeable(*mesh);
        numberOfPoints += mesh->GetPointList().Read().size();
        numberOfTriangles += mesh->GetNumberOfTriangles();
    }

    vxContainerMeshDefines<double> all(target.GetPrecision());
    all.EditPoints().reserve(numberOfPoints);
    all.EditTriangles().reserve(numberOfTriangles);
    for (const misc::vxAutoPointer<vxTMesh<double>>& mesh : meshes)
        all.Append(*mesh);
    target.SetWelded(all, target.GetPrecision());
}

} // namespace cadcam
