#pragma once

#include <cadcam/shapes/vx3dShape.h>

namespace cadcam
{

/// A ball, of which only centre and radius are kept.
template <class T>
class ROVAN_API vxSphere final : public vx3dShape<T>
{
public:
    using typename vx3dShape<T>::Point;
    using typename vx3dShape<T>::SharedPoint;

    /// Has a radius of 100 round the origin.
    vxSphere();
    vxSphere(SharedPoint center, T radius);

    [[nodiscard]] const SharedPoint& GetCenter() const noexcept { return m_center; }
    [[nodiscard]] T GetRadius() const noexcept { return m_radius; }

    using vx3dShape<T>::AcceptVisitor;
    void AcceptVisitor(vx3dShapeVisitor<T>& visitor) const override { visitor.Visit(*this); }
    [[nodiscard]] T GetVolume() const override;
    [[nodiscard]] T GetSurfaceArea() const override;

private:
    [[nodiscard]] vx3dBoundingBox<T> ComputeBoundingBox() const override;

    SharedPoint m_center;
    T m_radius;
};

extern template class vxSphere<float>;
extern template class vxSphere<double>;

} // namespace cadcam
