/*
 * Juggles three mesh handles: the shown mesh, the own one in the machine's units, and a copy of
 * the own one as it was before conversion. Shown and own are one object until the one-argument
 * SetMesh parts them, and comparing these handles decides what Scale and BecomeIndependent touch.
 * The way back to the file's units is exact only if KeepOwnMesh ran before the first conversion.
 */
#include <rovan/machine/model/mkdPolygonalGeometry.h>

namespace rovan
{
namespace
{

mkdPolygonalGeometry::Mesh Copy(const cadcam::vxTMesh<float>& mesh)
{
    return misc::MakeAutoPointer<cadcam::vxTMesh<float>>(mesh);
}

} // namespace

mkdPolygonalGeometry::mkdPolygonalGeometry(misc::vxstring name, Mesh mesh, misc::vxstring fileName, Units units)
    : mkdKind(std::move(name), units), m_mesh(std::move(mesh)), m_ownMesh(m_mesh), m_fileName(std::move(fileName))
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
    m_ownMesh = mesh;
    m_keptMesh = {};
    SetMesh(mesh);
}

void mkdPolygonalGeometry::ShowOwnMesh()
{
    const Mesh own = GetOwnMesh() ? Copy(*GetOwnMesh()) : Mesh();
    m_mesh = {};
    if (own)
        SetUnits(own->GetUnits(), true);
    // The two-argument SetMesh drops the kept mesh and clears the outdated mark, which fits
    // because the copy was made from the kept mesh where there was one.
    SetMesh(own, misc::vxstring(m_fileName));
}

void mkdPolygonalGeometry::KeepOwnMesh()
{
    if (!m_keptMesh && m_ownMesh)
        m_keptMesh = Copy(*m_ownMesh);
}

void mkdPolygonalGeometry::Scale(Units newUnits, const double& factor)
{
    const bool keepsNumbers = factor == 1.0;
    if (!keepsNumbers && m_ownMesh)
        ConvertOwnMesh(newUnits);
    // With a factor other than 1, a shown mesh that is also the own one has already been converted
    // by ConvertOwnMesh.
    if (m_mesh && (keepsNumbers || !IsShowingOwnMesh()))
        m_mesh->SetUnits(newUnits, keepsNumbers);
}

/// Converting there and back would not give quite the same.
void mkdPolygonalGeometry::ConvertOwnMesh(Units newUnits)
{
    const bool isBack = m_keptMesh && m_keptMesh->GetUnits() == newUnits;
    if (!isBack)
        m_ownMesh->SetUnits(newUnits);
    else if (m_ownMesh->GetUnits() != newUnits)
        *m_ownMesh = *m_keptMesh;
    m_isFileOutdated = !isBack;
}

void mkdPolygonalGeometry::BecomeIndependent(bool light)
{
    mkdGeometry::BecomeIndependent(light);
    if (light)
    {
        m_mesh = {};
        m_ownMesh = {};
        m_keptMesh = {};
        m_fileName.clear();
        m_stlColors.reset();
        m_attachedValues.clear();
    }
    else
    {
        // Has to be asked before m_mesh gets its copy, since the handles differ afterwards.
        const bool isShowingOwnMesh = IsShowingOwnMesh();
        m_mesh = m_mesh ? Copy(*m_mesh) : Mesh();
        if (isShowingOwnMesh)
            m_ownMesh = m_mesh;
        else if (m_ownMesh)
            m_ownMesh = Copy(*m_ownMesh);
    }
}

} // namespace rovan
