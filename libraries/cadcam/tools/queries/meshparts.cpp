/*
 * Collects, as a mask, the parts of a tool whose solid is a mesh.
 */
#include <cadcam/tools/queries/meshparts.h>
#include <cadcam/tools/queries/visittool.h>

namespace cadcam
{

namespace
{

ToolParts::Mask GetIfMesh(const vxToolPartDefinition& part)
{
    return part.GetSolid().GetKind() == SolidKind::Mesh ? part.GetPart() : ToolParts::Mask(0);
}

} // namespace

ToolParts::Mask FindMeshParts(const vxTool& tool)
{
    // A mesh holder and a mesh arbor together give 8 | 4 = 12.
    return VisitTool(
        tool,
        [](const ToolWithHolder& held) { return GetIfMesh(held.GetHolder()) | GetIfMesh(held.GetArbor()); },
        [](const vxGenericTool& generic)
        {
            ToolParts::Mask meshes = 0;
            for (const PlacedToolPart& placed : generic.GetParts())
                meshes |= GetIfMesh(placed.part);
            // Parts of the same sort share one bit, so the mask doesn't tell how many of them are
            // meshes.
            return meshes;
        },
        [](const vxWireTool&) { return ToolParts::Mask(0); });
}

} // namespace cadcam
