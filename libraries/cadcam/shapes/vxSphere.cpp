/*
 * Computes volume, surface area and bounding box of a ball from a shared centre and a radius,
 * which is taken as given.
 */
#include <cadcam/shapes/vxSphere.h>

#include <numbers>
#include <utility>

namespace cadcam
{

template <class T>
vxSphere<T>::vxSphere() : vxSphere(this->MakePoint({}), 100)
{
}

template <class T>
vxSphere<T>::vxSphere(SharedPoint center, T radius) : m_center(std::move(center)), m_radius(radius)
{
}

template <class T>
T vxSphere<T>::GetVolume() const
{
    // T(4) keeps the division out of integers, where 4 / 3 would be 1.
    return T(4) / 3 * std::numbers::pi_v<T> * m_radius * m_radius * m_radius;
}

template <class T>
T vxSphere<T>::GetSurfaceArea() const
{
    return 4 * std::numbers::pi_v<T> * m_radius * m_radius;
}

template <class T>
vx3dBoundingBox<T> vxSphere<T>::ComputeBoundingBox() const
{
    // The radius is added and subtracted per axis, so a radius of 100 round the origin spans -100
    // to 100 on each.
    const Point reach{m_radius, m_radius, m_radius};
    return {m_center->GetPoint() - reach, m_center->GetPoint() + reach};
}

template class vxSphere<float>;
template class vxSphere<double>;

} // namespace cadcam
