/*
 * Changes an object's looks, telling derived classes of it, and places its shape, with the extra
 * geometry transform only once one has been set.
 */
#include <rovan/machine/model/mkdGeometry.h>

namespace rovan
{

void mkdGeometry::SetAppearance(const mmedia::vxAppearance& appearance)
{
    m_appearance.Set(appearance);
    OnAppearanceChanged();
}

void mkdGeometry::RestoreInitialColors()
{
    m_appearance.RestoreColors();
    OnAppearanceChanged();
}

void mkdGeometry::SetGeometryTransform(const Matrix& transform) noexcept
{
    // Read before the object stops being plain: from then on GetPlacement returns m_placement
    // itself, which may not be filled yet.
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
    if (light)
        m_appearance = {};
}

} // namespace rovan
