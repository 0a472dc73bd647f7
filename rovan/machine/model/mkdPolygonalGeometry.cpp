#include <rovan/machine/model/mkdPolygonalGeometry.h>

namespace rovan
{

mkdPolygonalGeometry::mkdPolygonalGeometry(misc::vxstring name, Mesh mesh, misc::vxstring fileName, Units units)
    : mkdKind(std::move(name), units), m_mesh(std::move(mesh)), m_fileName(std::move(fileName))
{
}

void mkdPolygonalGeometry::SetMesh(const Mesh& mesh)
{
    m_mesh = mesh;
    OnMeshReplaced();
}

void mkdPolygonalGeometry::SetMesh(const Mesh& mesh, const misc::vxstring& fileName)
{
    m_fileName = fileName;
    m_isFileOutdated = false;
    SetMesh(mesh);
}

void mkdPolygonalGeometry::Scale(Units newUnits, const double& factor)
{
    if (!m_mesh)
        return;
    m_mesh->SetUnits(newUnits, factor == 1.0);
    m_isFileOutdated |= factor != 1.0;
}

void mkdPolygonalGeometry::BecomeIndependent(bool light)
{
    mkdGeometry::BecomeIndependent(light);
    if (light)
    {
        m_mesh = {};
        m_fileName.clear();
        m_stlColors.reset();
        m_attachedValues.clear();
    }
    else if (m_mesh)
        m_mesh = misc::MakeAutoPointer<cadcam::vxTMesh<float>>(*m_mesh);
}

} // namespace rovan
