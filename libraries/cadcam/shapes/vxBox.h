#pragma once

#include <cadcam/shapes/vx3dShape.h>

namespace cadcam
{

/// A box that is turned about a line through its centre.
template <class T>
class ROVAN_API vxBox final : public vx3dShape<T>
{
public:
    using typename vx3dShape<T>::Point;
    using typename vx3dShape<T>::SharedPoint;

    /// A cube with a side of 50 round the origin.
    vxBox();

    /// @param axis the direction of the line, of any length above 0
    /// @param angle in degrees, counter-clockwise seen against the axis
    vxBox(SharedPoint center, T sizeX, T sizeY, T sizeZ, SharedPoint axis, T angle);

    [[nodiscard]] const SharedPoint& GetCenter() const noexcept { return m_center; }
    /// The size along its own edges.
    [[nodiscard]] const Point& GetSize() const noexcept { return m_size; }
    [[nodiscard]] const SharedPoint& GetAxis() const noexcept { return m_axis; }
    [[nodiscard]] T GetAngle() const noexcept { return m_angle; }

    /// Each argument tells the side along one of the box's own edges: true for the upper one.
    /// @throws vxcadcamException NullVector when all coordinates of the axis are exactly 0
    [[nodiscard]] vxTPoint3d<T> GetCorner(bool x, bool y, bool z) const;

    using vx3dShape<T>::AcceptVisitor;
    void AcceptVisitor(vx3dShapeVisitor<T>& visitor) const override { visitor.Visit(*this); }
    [[nodiscard]] T GetVolume() const override;
    [[nodiscard]] T GetSurfaceArea() const override;

private:
    [[nodiscard]] vx3dBoundingBox<T> ComputeBoundingBox() const override;

    SharedPoint m_center;
    Point m_size;
    SharedPoint m_axis;
    T m_angle;
};

extern template class vxBox<float>;
extern template class vxBox<double>;

} // namespace cadcam
