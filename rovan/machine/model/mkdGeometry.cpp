#include <rovan/machine/model/mkdGeometry.h>

namespace rovan
{

void mkdGeometry::SetAppearance(const mmedia::vxAppearance& appearance)
{
    m_appearance = appearance;
    if (!m_hasInitialAppearance)
    {
        m_hasInitialAppearance = true;
        m_initialAppearance = m_appearance;
    }
    OnAppearanceChanged();
}

void mkdGeometry::RestoreInitialColors()
{
    if (m_hasInitialAppearance)
    {
        m_appearance.SetColor(m_initialAppearance.GetColor());
        m_appearance.SetSecondColor(m_initialAppearance.GetSecondColor());
    }
    OnAppearanceChanged();
}

void mkdGeometry::SetGeometryTransform(const Matrix& transform) noexcept
{
    m_placement = GetPlacement();
    SetIsPlain(false);
    m_geometryTransform = transform;
}

void mkdGeometry::Place(const Matrix& placement) noexcept
{
    if (IsPlain())
    {
        mkdKinematicObject::Place(placement);
        return;
    }
    m_placement = placement;
    mkdKinematicObject::Place(Matrix::Multiply(m_placement, m_geometryTransform));
}

void mkdGeometry::BecomeIndependent(bool light)
{
    if (!light)
        return;
    m_appearance.SetDefaults();
    m_initialAppearance.SetDefaults();
    m_hasInitialAppearance = false;
}

} // namespace rovan
