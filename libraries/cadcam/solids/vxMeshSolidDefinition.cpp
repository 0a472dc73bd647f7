/*
 * Holds a triangle mesh through a pointer that solids can share. Construction makes a mesh of its
 * own, and a change of units swaps in a converted copy, so solids that hold the old mesh keep it
 * unchanged.
 */
#include <cadcam/solids/vxMeshSolidDefinition.h>

namespace cadcam
{

vxMeshSolidDefinition::vxMeshSolidDefinition(Units units)
    : vxSolidDefinition(units), m_mesh(misc::MakeAutoPointer<vxTMesh<double>>(units))
{
}

vxMeshSolidDefinition::vxMeshSolidDefinition(const vxTMesh<double>& mesh)
    : vxSolidDefinition(mesh.GetUnits()), m_mesh(misc::MakeAutoPointer<vxTMesh<double>>(mesh))
{
}

bool vxMeshSolidDefinition::operator==(const vxMeshSolidDefinition& other) const
{
    // The pointers are compared first, which spares solids that share a mesh the comparison of its
    // contents.
    return GetUnits() == other.GetUnits() && (m_mesh == other.m_mesh || *m_mesh == *other.m_mesh);
}

void vxMeshSolidDefinition::Scale(Units newUnits, const double& factor)
{
    auto converted = misc::MakeAutoPointer<vxTMesh<double>>(*m_mesh); // other solids may hold this one, too
    converted->SetUnits(newUnits, factor == 1.0);
    m_mesh = std::move(converted);
}

} // namespace cadcam
