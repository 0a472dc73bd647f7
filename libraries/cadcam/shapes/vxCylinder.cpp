/*
 * Adds one radius to the two centres of the base class and derives volume, surface area and
 * bounding box from them. Nothing is cached here, so the results follow the current centres.
 */
#include <cadcam/shapes/vxCylinder.h>

#include <numbers>
#include <utility>

namespace cadcam
{

template <class T>
vxCylinder<T>::vxCylinder() : vxCylinder(this->MakePoint({0, 0, -50}), 50, this->MakePoint({0, 0, 50}), ClosedSurface)
{
}

template <class T>
vxCylinder<T>::vxCylinder(SharedPoint center1, T radius, SharedPoint center2, std::uint32_t surfaces)
    : vxCenterlineShape<T>(std::move(center1), std::move(center2), surfaces), m_radius(radius)
{
}

template <class T>
T vxCylinder<T>::GetVolume() const
{
    // The surface flags play no part, so an open cylinder has the same volume as a closed one.
    return this->GetHeight() * std::numbers::pi_v<T> * m_radius * m_radius;
}

template <class T>
T vxCylinder<T>::GetSurfaceArea() const
{
    const T endFace = std::numbers::pi_v<T> * m_radius * m_radius;
    // AddSurfaces drops what the flags leave out: with radius 50 and height 100 the lateral
    // surface alone gives about 31416, all three about 47124.
    return this->AddSurfaces(endFace, endFace, 2 * std::numbers::pi_v<T> * this->GetHeight() * m_radius);
}

template <class T>
vx3dBoundingBox<T> vxCylinder<T>::ComputeBoundingBox() const
{
    return this->EncloseDiscs(this->GetCenter1()->GetPoint(), m_radius, this->GetCenter2()->GetPoint(), m_radius);
}

template class vxCylinder<float>;
template class vxCylinder<double>;

} // namespace cadcam
