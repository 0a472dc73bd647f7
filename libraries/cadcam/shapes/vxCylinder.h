#pragma once

#include <cadcam/shapes/vxCenterlineShape.h>

namespace cadcam
{

/// A cylinder between the centres of its two ends, which may be open.
template <class T>
class ROVAN_API vxCylinder final : public vxCenterlineShape<T>
{
public:
    using typename vx3dShape<T>::SharedPoint;

    /// With a radius of 50, from z = -50 to 50.
    vxCylinder();

    /// @param surfaces CenterlineSurfaces
    /// @throws misc::vxException "center1 and center2 should be not equal"
    vxCylinder(SharedPoint center1, T radius, SharedPoint center2, std::uint32_t surfaces);

    [[nodiscard]] T GetRadius() const noexcept { return m_radius; }

    using vx3dShape<T>::AcceptVisitor;
    void AcceptVisitor(vx3dShapeVisitor<T>& visitor) const override { visitor.Visit(*this); }
    [[nodiscard]] T GetVolume() const override;
    [[nodiscard]] T GetSurfaceArea() const override;

private:
    [[nodiscard]] vx3dBoundingBox<T> ComputeBoundingBox() const override;

    T m_radius;
};

extern template class vxCylinder<float>;
extern template class vxCylinder<double>;

} // namespace cadcam
