/*
 * Builds a mesh for each part of a tool at construction; later calls only copy and join what is
 * stored. The constructor picks an Add by the kind of tool, and each Add fills the cutting part,
 * the other parts that its tool has, and the shaft. The shaft is kept as a mesh of its own, so
 * that a request for both of its parts needs no joining. GetMesh changes no member.
 */
#include <cadcam/toolmeshes/PartwiseToolMesh.h>

#include <cadcam/toolmeshes/opticdiamondmesh.h>
#include <cadcam/toolmeshes/partmesh.h>
#include <cadcam/toolmeshes/sawblademesh.h>
#include <cadcam/toolmeshes/speedshapemesh.h>
#include <cadcam/tools/special/OpticDiamondFaces.h>
#include <cadcam/tools/turning/converttogeneric.h>

namespace cadcam
{

// The meshes start empty but already in the units of the tool, because AppendPartMesh compares
// units even when the mesh that it adds to is still empty.
PartwiseToolMesh::PartwiseToolMesh(const vxTool& tool, const ToolMeshPrecision& precision, double extension)
    : m_precision(precision),
      m_cuttingPart(tool.GetUnits()),
      m_nonCuttingPart(tool.GetUnits()),
      m_shaft(tool.GetUnits()),
      m_arbor(tool.GetUnits()),
      m_holder(tool.GetUnits())
{
    // Only the chain saw uses the extension. A typed insert is drawn out first, within the chord
    // tolerance, and then takes the same way as a drawn tool.
    VisitTool(
        tool,
        [&](const vxGenericTool& generic) { Add(generic); },
        [&](const vxGenericExtrudedTool& drawn) { Add(drawn); },
        [&](const vxTypedExtrudedTool& insert) { Add(ConvertToGenericExtrudedTool(insert, precision.chordTolerance)); },
        [&](const vxChainSawTool& saw) { Add(saw, extension); },
        [&](const vxOpticDiamondTool& diamond) { Add(diamond); },
        [&](const vxSpeedShapeTool& speedShape) { Add(speedShape); },
        [](const vxGenericSawingTool&) { throw misc::vxException(0, u"vxSawingToolMeshCreator: Not implemented!"); });
}

vxTMesh<float> PartwiseToolMesh::GetMesh(ToolParts::Mask parts, vxToolMeshCreator::Facing /*facing*/) const
{
    Mesh mesh(m_shaft.GetUnits());
    // The mask leaves just the bits of the shaft, so one ready mesh is picked. Appending the two
    // parts instead would put the body of a speed shape in twice, as both of its parts are the
    // whole body.
    switch (parts & ToolParts::Shaft)
    {
    case ToolParts::CuttingPart:
        mesh = m_cuttingPart;
        break;
    case ToolParts::NonCuttingPart:
        mesh = m_nonCuttingPart;
        break;
    case ToolParts::Shaft:
        mesh = m_shaft;
        break;
    // Without a bit of the shaft the mesh stays empty, and an arbor or holder can be had alone.
    default:
        break;
    }
    if ((parts & ToolParts::Arbor) != 0)
        AppendPartMesh(mesh, m_arbor);
    if ((parts & ToolParts::Holder) != 0)
        AppendPartMesh(mesh, m_holder);
    return mesh;
}

void PartwiseToolMesh::Add(const vxGenericTool& tool)
{
    const auto add = [&](Mesh& mesh, vxGenericTool::Parts parts)
    {
        for (const auto& [part, placement] : parts)
            AppendPartMesh(mesh, CreatePlacedPartMesh(part, placement, tool.GetUnits(), m_precision));
    };
    add(m_cuttingPart, tool.GetCuttingParts());
    add(m_nonCuttingPart, tool.GetNonCuttingParts());
    add(m_arbor, tool.GetArbors());
    add(m_holder, tool.GetHolders());
    // Has to follow the cutting and non-cutting parts, since it copies what they hold by now.
    m_shaft = m_cuttingPart;
    AppendPartMesh(m_shaft, m_nonCuttingPart);
}

void PartwiseToolMesh::Add(const vxGenericExtrudedTool& tool)
{
    AppendPartMesh(m_cuttingPart, CreatePlacedPartMesh(tool.GetCuttingPart(), {}, tool.GetUnits(), m_precision));
    m_shaft = m_cuttingPart;
    AddArborAndHolder(tool, {});
}

void PartwiseToolMesh::Add(const vxChainSawTool& saw, double extension)
{
    m_cuttingPart = CreateSawBladeMesh(saw, m_precision, extension);
    m_shaft = m_cuttingPart;
    // The arbor moves up with a lengthened blade: a length of 100 and an extension of 5 put it at
    // 105.
    AddArborAndHolder(saw, {0, 0, saw.GetBladeLength() + extension});
}

void PartwiseToolMesh::Add(const vxOpticDiamondTool& tool)
{
    const auto& [cuttingPart, nonCuttingPart, whole] = CreateOpticDiamondMeshes(tool, m_precision);
    m_cuttingPart = cuttingPart;
    m_nonCuttingPart = nonCuttingPart;
    m_shaft = whole;
    // The offset is measured along the normal of the back plane; negated, it serves as the x of
    // the foot.
    const double back = -OpticDiamondFaces(tool.GetShape()).back.GetOffset();
    AddArborAndHolder(tool, {back, 0, tool.GetShape().length});
}

/// Its body counts as the cutting part and as the rest of the shaft.
void PartwiseToolMesh::Add(const vxSpeedShapeTool& tool)
{
    m_shaft = CreateSpeedShapeMesh(tool, m_precision.chordTolerance);
    m_cuttingPart = m_shaft;
    m_nonCuttingPart = m_shaft;
    AddArborAndHolder(tool, {0, 0, tool.GetDimensions().D});
}

void PartwiseToolMesh::AddArborAndHolder(const ToolWithHolder& tool, const vxTPoint3d<double>& foot)
{
    const auto add = [&](Mesh& mesh, const vxToolPartDefinition& part, double height)
    {
        const auto placement = vxMatrix<double, 4, 4>::CreateTranslation(foot + vxTPoint3d<double>{0, 0, height});
        AppendPartMesh(mesh, CreatePlacedPartMesh(part, placement, tool.GetUnits(), m_precision));
    };
    // Measured in the units of the tool, like the foot, so that both can be added.
    const vx3dBoundingBox<double> box = tool.GetArbor().GetBoundingBox(tool.GetUnits());
    add(m_arbor, tool.GetArbor(), 0);
    // With the foot at 100 and an arbor that reaches up to 40, the holder stands at 140. An arbor
    // without a body has no box, and the holder then stands on the foot itself.
    add(m_holder, tool.GetHolder(), box.IsInitialized() ? box.max.z : 0);
}

} // namespace cadcam
