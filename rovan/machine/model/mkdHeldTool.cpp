/*
 * Keeps a tool and the mesh made from it together. Mounting a tool with its mesh and excluding it
 * both raise the version, by which collision checks notice the change. Mounting makes the mesh
 * first and stores the tool last, so a failure leaves the old tool in place.
 */
#include <rovan/machine/model/mkdHeldTool.h>

#include <cadcam/toolmeshes/vxToolMeshCreator.h>
#include <cadcam/tools/queries/vxToolTypes.h>

namespace rovan
{
namespace
{

using Mesh = mkdHeldTool::Mesh;
using Units = measures::vxMeasurable::Units;

Mesh MakeEmptyMesh(Units units)
{
    return misc::MakeAutoPointer<cadcam::vxTMesh<float>>(units);
}

Mesh MakeToolMesh(const cadcam::vxTool& tool, double tolerance, Units units)
{
    const cadcam::vxToolMeshCreator creator(tool, {.chordTolerance = tolerance});
    const auto mesh = misc::MakeAutoPointer<cadcam::vxTMesh<float>>(creator.GetMesh(cadcam::ToolParts::All));
    mesh->SetUnits(units);
    return mesh;
}

} // namespace

// The tool is read for the base class before m_tool takes the pointer over, so this order matters;
// it must not be null when buildMesh is set.
mkdHeldTool::mkdHeldTool(misc::vxstring name, Tool tool, double meshTolerance, misc::vxstring fileName,
                         const Appearances& appearances, Units units, bool buildMesh, PartMeshes partMeshes)
    : mkdKind(std::move(name), buildMesh ? MakeToolMesh(*tool, meshTolerance, units) : MakeEmptyMesh(units),
              std::move(fileName), units),
      ToolPartDisplays(appearances),
      m_tool(std::move(tool)),
      m_meshTolerance(meshTolerance),
      m_partMeshes(std::move(partMeshes))
{
}

void mkdHeldTool::SetTool(const Tool& tool, double meshTolerance, const PartMeshes& partMeshes, bool storeOnly)
{
    if (!storeOnly)
    {
        // A wire changes its length at each step. Whoever shows or checks it asks the tool, not the mesh.
        const bool keepsMesh = cadcam::vxToolTypes::IsWireTool(*tool) && GetMesh()->GetNumberOfTriangles() > 0;
        // The mesh stays, so the version has to be raised by hand. After Exclude there are no
        // triangles, and a wire gets a mesh again below.
        if (keepsMesh)
            IncreaseVersion();
        else
            SetMesh(MakeToolMesh(*tool, meshTolerance, GetUnits()));
        m_partMeshes = partMeshes;
        m_usesPartMeshes = false;
        m_isExcluded = false;
    }
    // With storeOnly, an exclusion and the part meshes of the old tool stay as well.
    m_tool = tool;
    m_meshTolerance = meshTolerance;
}

void mkdHeldTool::Exclude()
{
    m_isExcluded = true;
    SetMesh(MakeEmptyMesh(GetUnits()));
}

void mkdHeldTool::BecomeIndependent(bool light)
{
    mkdDynamicGeometry::BecomeIndependent(light);
    if (m_tool)
        m_tool = m_tool->Copy();
    if (!light)
    {
        for (auto& [part, mesh] : m_partMeshes)
            mesh = misc::MakeAutoPointer<cadcam::vxTMesh<float>>(*mesh);
        return;
    }
    SetMesh(MakeEmptyMesh(GetUnits()));
    static_cast<ToolPartDisplays&>(*this) = ToolPartDisplays({});
    m_meshTolerance = 0;
    m_partMeshes.clear();
    m_usesPartMeshes = false;
    m_isExcluded = false;
}

} // namespace rovan
