/*
 * Meshes a round tool from outlines that the constructor prepares once. Each call of GetMesh
 * revolves the outlines of the wanted parts anew, because the facing is known only then. Arbors
 * and holders that aren't revolved are meshed in advance and appended.
 */
#include <cadcam/toolmeshes/RevolvedToolMesh.h>

#include <cadcam/solidmeshes/revolvedmesh.h>
#include <cadcam/toolmeshes/partmesh.h>
#include <cadcam/toolprofiles/partprofiles.h>

namespace cadcam
{

namespace
{

/// Nothing for a revolved part, whose outline belongs to that of the tool.
vxTMesh<float> CreateStandingMesh(const vxToolPartDefinition& part, double height,
                                  measures::vxMeasurable::Units toolUnits, const ToolMeshPrecision& precision)
{
    // A mesh for it here would put the part into the tool twice, once from its outline and once
    // from GetMesh appending it.
    if (part.GetSolid().GetKind() == SolidKind::Revolved)
        return vxTMesh<float>(toolUnits);
    return CreatePlacedPartMesh(part, vxMatrix<double, 4, 4>::CreateTranslation({0, 0, height}), toolUnits, precision);
}

} // namespace

// Members are initialized in the order of their declaration, so m_units has to stay declared
// before the arbor and the holder, which read it.
RevolvedToolMesh::RevolvedToolMesh(const vxRevolvedTool& tool, const ToolMeshPrecision& precision)
    : m_units(tool.GetUnits()),
      m_chordTolerance(precision.chordTolerance),
      m_outlines(tool, {.chordTolerance = precision.chordTolerance, .inset = precision.inset}),
      m_arbor(CreateStandingMesh(tool.GetArbor(), GetTop(tool, ToolParts::Shaft), m_units, precision)),
      m_holder(
          CreateStandingMesh(tool.GetHolder(), GetTop(tool, ToolParts::Shaft | ToolParts::Arbor), m_units, precision))
{
}

vxTMesh<float> RevolvedToolMesh::GetMesh(ToolParts::Mask parts, vxToolMeshCreator::Facing facing) const
{
    const Revolution revolution{.isInsideOut = facing == vxToolMeshCreator::Facing::Inwards};
    vxTMesh<float> mesh(m_units);
    // The inset is already in the outlines; only the chord tolerance still matters here.
    for (const vx2dContour<double>& outline : m_outlines.GetBodies(parts))
        AppendPartMesh(mesh, CreateRevolvedMesh<float>(outline, m_chordTolerance, m_units, revolution));
    if ((parts & ToolParts::Arbor) != 0)
        AppendPartMesh(mesh, m_arbor);
    if ((parts & ToolParts::Holder) != 0)
        AppendPartMesh(mesh, m_holder);
    return mesh;
}

} // namespace cadcam
