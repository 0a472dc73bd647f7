/*
 * Holds what round solids along an axis share: two centres, the flags of the surfaces that exist,
 * and the height, which is worked out from the centres on each call. Centres handed in by a caller
 * pass the distance check on construction and in SetCenters, while assignment takes them from a
 * shape that already exists.
 */
#include <cadcam/shapes/vxCenterlineShape.h>

#include <cadcam/values/tolerances.h>

#include <utility>

namespace cadcam
{

template <class T>
vxCenterlineShape<T>::vxCenterlineShape(SharedPoint center1, SharedPoint center2, std::uint32_t surfaces)
    : m_center1(std::move(center1)), m_center2(std::move(center2)), m_surfaces(surfaces)
{
    this->CheckDistance(m_center1, m_center2, T(Rounding));
}

template <class T>
vxCenterlineShape<T>::vxCenterlineShape(T height, std::uint32_t surfaces)
    : vxCenterlineShape(this->MakePoint({0, 0, 0}), this->MakePoint({0, 0, height}), surfaces)
{
}

template <class T>
vxCenterlineShape<T>& vxCenterlineShape<T>::operator=(const vxCenterlineShape& other)
{
    vx3dShape<T>::operator=(other);
    m_center1 = this->MakePoint(other.m_center1->GetPoint());
    m_center2 = this->MakePoint(other.m_center2->GetPoint());
    m_surfaces = other.m_surfaces;
    return *this;
}

template <class T>
void vxCenterlineShape<T>::SetCenters(const SharedPoint& center1, const SharedPoint& center2)
{
    // Must come before the members are written, so that a throw leaves the old centres in place.
    this->CheckDistance(center1, center2, T(Rounding));
    m_center1 = center1;
    m_center2 = center2;
    // The box depends on both centres, so it is renewed only after both are stored.
    this->UpdateBoundingBox();
}

template <class T>
T vxCenterlineShape<T>::GetHeight() const
{
    return GetLength(m_center1->GetPoint() - m_center2->GetPoint());
}

template <class T>
T vxCenterlineShape<T>::AddSurfaces(T endFace1, T endFace2, T lateralSurface) const noexcept
{
    // The flags count independently: with EndFace1 | EndFace2 and areas of 5, 5 and 20 the sum is
    // 10, without flags 0.
    T area = 0;
    if ((m_surfaces & EndFace1) != 0)
        area += endFace1;
    if ((m_surfaces & EndFace2) != 0)
        area += endFace2;
    if ((m_surfaces & LateralSurface) != 0)
        area += lateralSurface;
    return area;
}

template class vxCenterlineShape<float>;
template class vxCenterlineShape<double>;

} // namespace cadcam
