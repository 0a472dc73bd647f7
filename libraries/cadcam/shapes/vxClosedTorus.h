#pragma once

#include <cadcam/shapes/vx3dShape.h>

namespace cadcam
{

/// A ring of a bent tube. Its centres lie on its axis, as far apart as the tube is thick, with the ring midway.
template <class T>
class ROVAN_API vxClosedTorus final : public vx3dShape<T>
{
public:
    using typename vx3dShape<T>::Point;
    using typename vx3dShape<T>::SharedPoint;

    /// With a ring radius of 100, from the origin up to z = 50.
    vxClosedTorus();

    /// @param ringRadius of the circle in the middle of the tube
    /// @throws misc::vxException "center1 and center2 should be not equal"
    vxClosedTorus(SharedPoint center1, SharedPoint center2, T ringRadius);

    [[nodiscard]] const SharedPoint& GetCenter1() const noexcept { return m_center1; }
    [[nodiscard]] const SharedPoint& GetCenter2() const noexcept { return m_center2; }
    [[nodiscard]] T GetRingRadius() const noexcept { return m_ringRadius; }
    [[nodiscard]] T GetTubeRadius() const;

    using vx3dShape<T>::AcceptVisitor;
    void AcceptVisitor(vx3dShapeVisitor<T>& visitor) const override { visitor.Visit(*this); }
    [[nodiscard]] T GetVolume() const override;
    [[nodiscard]] T GetSurfaceArea() const override;

private:
    [[nodiscard]] vx3dBoundingBox<T> ComputeBoundingBox() const override;

    SharedPoint m_center1;
    SharedPoint m_center2;
    T m_ringRadius;
};

extern template class vxClosedTorus<float>;
extern template class vxClosedTorus<double>;

} // namespace cadcam
