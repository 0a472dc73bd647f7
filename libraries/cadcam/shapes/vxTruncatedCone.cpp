/*
 * Computes the measures of a round solid whose radius changes evenly from one centre to the other.
 * A radius of 0 makes that end a tip and equal radii make a cylinder, without a special case in
 * the formulas.
 */
#include <cadcam/shapes/vxTruncatedCone.h>

#include <cmath>
#include <numbers>
#include <utility>

namespace cadcam
{

template <class T>
vxTruncatedCone<T>::vxTruncatedCone()
    : vxTruncatedCone(this->MakePoint({0, 0, -50}), 50, this->MakePoint({0, 0, 50}), 0, ClosedSurface)
{
}

template <class T>
vxTruncatedCone<T>::vxTruncatedCone(SharedPoint center1, T radius1, SharedPoint center2, T radius2,
                                    std::uint32_t surfaces)
    : vxCenterlineShape<T>(std::move(center1), std::move(center2), surfaces), m_radius1(radius1), m_radius2(radius2)
{
}

template <class T>
T vxTruncatedCone<T>::GetVolume() const
{
    // With radii 50 and 0 and height 100 only the first square remains, which gives about 261799;
    // equal radii give three equal terms, which cancel the 3.
    return std::numbers::pi_v<T> / 3 * this->GetHeight() *
           (m_radius1 * m_radius1 + m_radius1 * m_radius2 + m_radius2 * m_radius2);
}

template <class T>
T vxTruncatedCone<T>::GetSurfaceArea() const
{
    constexpr T Pi = std::numbers::pi_v<T>;
    const T height = this->GetHeight();
    // May be negative, which does not matter as it is only used squared.
    const T slope = m_radius2 - m_radius1;
    // The length along the side, not the axis: radii 50 and 0 with height 100 give about 111.8.
    const T slantHeight = std::sqrt(slope * slope + height * height);
    return this->AddSurfaces(
        Pi * m_radius1 * m_radius1, Pi * m_radius2 * m_radius2, Pi * (m_radius1 + m_radius2) * slantHeight);
}

template <class T>
vx3dBoundingBox<T> vxTruncatedCone<T>::ComputeBoundingBox() const
{
    return this->EncloseDiscs(this->GetCenter1()->GetPoint(), m_radius1, this->GetCenter2()->GetPoint(), m_radius2);
}

template class vxTruncatedCone<float>;
template class vxTruncatedCone<double>;

} // namespace cadcam
