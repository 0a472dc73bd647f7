#pragma once

#include <cadcam/curves/vx3dGeometry.h>

namespace cadcam
{

/// A place or a direction in space that can be shared and visited like a curve. Solid shapes hold their centres and
/// axes in it; for calculations vxTPoint3d is lighter.
template <class T>
class ROVAN_API vx3dPoint final : public vx3dGeometry<T>
{
public:
    using typename vx3dGeometry<T>::Point;

    vx3dPoint() = default;
    vx3dPoint(T x, T y, T z) : m_point{x, y, z} {}
    explicit vx3dPoint(const Point& point) : m_point(point) {}

    [[nodiscard]] const Point& GetPoint() const noexcept { return m_point; }
    void SetPoint(const Point& point) noexcept { m_point = point; }

    /// Gives the direction the length 1, here and in the copy that is returned.
    /// @throws vxcadcamException NullVector when all coordinates are exactly 0
    vx3dPoint Normalize();

    friend vx3dPoint operator+(const vx3dPoint& a, const vx3dPoint& b) { return vx3dPoint(a.m_point + b.m_point); }
    friend vx3dPoint operator-(const vx3dPoint& a, const vx3dPoint& b) { return vx3dPoint(a.m_point - b.m_point); }
    friend vx3dPoint operator*(const T& factor, const vx3dPoint& a) { return vx3dPoint(factor * a.m_point); }
    [[nodiscard]] friend vx3dPoint CrossProduct(const vx3dPoint& a, const vx3dPoint& b)
    {
        return vx3dPoint(Cross(a.m_point, b.m_point));
    }

    using vx3dGeometry<T>::AcceptVisitor;
    void AcceptVisitor(vx3dGeometryConstVisitor<T>& visitor) const override { visitor.Visit(*this); }
    [[nodiscard]] Point GetStartPoint() const override { return m_point; }
    [[nodiscard]] Point GetEndPoint() const override { return m_point; }
    [[nodiscard]] T GetLength() const override { return 0; }

private:
    [[nodiscard]] vx3dBoundingBox<T> ComputeBoundingBox() const override { return {m_point, m_point}; }

    Point m_point;
};

extern template class vx3dPoint<float>;
extern template class vx3dPoint<double>;

} // namespace cadcam
