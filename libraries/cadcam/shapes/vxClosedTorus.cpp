/*
 * Describes a ring-shaped tube by two centres on its axis and a ring radius. The thickness of the
 * tube is not stored but follows from the distance of the centres, so moving a centre also changes
 * the tube radius and the bounding box.
 */
#include <cadcam/shapes/vxClosedTorus.h>

#include <cadcam/values/tolerances.h>

#include <type_traits>
#include <utility>

namespace cadcam
{

namespace
{

[[noreturn]] void ThrowNotImplementedYet()
{
    throw misc::vxException(0, u"This function is not implemented yet.");
}

} // namespace

template <class T>
vxClosedTorus<T>::vxClosedTorus() : vxClosedTorus(this->MakePoint({}), this->MakePoint({0, 0, 50}), 100)
{
}

template <class T>
vxClosedTorus<T>::vxClosedTorus(SharedPoint center1, SharedPoint center2, T ringRadius)
    : m_center1(std::move(center1)), m_center2(std::move(center2)), m_ringRadius(ringRadius)
{
    this->CheckDistance(m_center1, m_center2, RoundingOf<T>);
}

template <class T>
T vxClosedTorus<T>::GetTubeRadius() const
{
    // The centres are one tube diameter apart: the default ones, at z = 0 and 50, give a radius of
    // 25.
    return GetLength(m_center1->GetPoint() - m_center2->GetPoint()) / 2;
}

template <class T>
T vxClosedTorus<T>::GetVolume() const
{
    ThrowNotImplementedYet();
}

template <class T>
T vxClosedTorus<T>::GetSurfaceArea() const
{
    ThrowNotImplementedYet();
}

template <class T>
vx3dBoundingBox<T> vxClosedTorus<T>::ComputeBoundingBox() const
{
    // The outermost reach from the axis, by default 100 + 25 = 125. Along the axis the tube ends
    // exactly at the centres, so discs of this radius there enclose it.
    const T radius = m_ringRadius + GetTubeRadius();
    return this->EncloseDiscs(m_center1->GetPoint(), radius, m_center2->GetPoint(), radius);
}

template class vxClosedTorus<float>;
template class vxClosedTorus<double>;

} // namespace cadcam
