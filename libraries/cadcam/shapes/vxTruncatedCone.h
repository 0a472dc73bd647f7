#pragma once

#include <cadcam/shapes/vxCenterlineShape.h>

namespace cadcam
{

/// A cone between two round ends, one of which may be its tip.
template <class T>
class ROVAN_API vxTruncatedCone : public vxCenterlineShape<T>
{
public:
    using typename vx3dShape<T>::SharedPoint;

    /// A whole cone with a radius of 50 at z = -50 and its tip at z = 50.
    vxTruncatedCone();

    /// @param surfaces CenterlineSurfaces
    /// @throws misc::vxException "center1 and center2 should be not equal"
    vxTruncatedCone(SharedPoint center1, T radius1, SharedPoint center2, T radius2, std::uint32_t surfaces);

    /// The radius at the first centre.
    [[nodiscard]] T GetRadius1() const noexcept { return m_radius1; }
    [[nodiscard]] T GetRadius2() const noexcept { return m_radius2; }

    using vx3dShape<T>::AcceptVisitor;
    void AcceptVisitor(vx3dShapeVisitor<T>& visitor) const final { visitor.Visit(*this); }
    [[nodiscard]] T GetVolume() const final;
    [[nodiscard]] T GetSurfaceArea() const final;

private:
    [[nodiscard]] vx3dBoundingBox<T> ComputeBoundingBox() const final;

    T m_radius1;
    T m_radius2;
};

extern template class vxTruncatedCone<float>;
extern template class vxTruncatedCone<double>;

} // namespace cadcam
