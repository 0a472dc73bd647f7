/*
 * Swaps a part's mesh and reports it, unless the new mesh equals the old.
 */
#include <rovan/shell/material/ReplaceGeometryMesh.h>

void ReplaceGeometryMesh(rovan::mkdPolygonalGeometry& part, const rovan::mkdPolygonalGeometry::Mesh& mesh,
                         const rovan::vxMachineKinematicsProcessor& processor, MachineUser& user)
{
    const rovan::mkdPolygonalGeometry::Mesh old = part.GetMesh();
    if (old == mesh || (old && mesh && *old == *mesh))
        return;
    part.SetMesh(mesh);
    // The user hears nothing of parts outside the processor's map.
    if (processor.GetObjectMap().contains(part.GetName()))
        user.OnMeshReplaced(part, old && old->GetNumberOfTriangles() > 0);
}
