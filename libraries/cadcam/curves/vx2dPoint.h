/*
 * Wraps one coordinate pair so that it fits where a curve is expected: start, end and both corners
 * of its box are that same point, and its length is 0. The operators unwrap their operands,
 * calculate on the coordinates and wrap the result in a new object.
 */
#pragma once

#include <cadcam/curves/vx2dGeometry.h>
#include <cadcam/values/vectors.h>

namespace cadcam
{

/// A place in the plane that can be shared and visited like a curve. For calculations vxTPoint2d is lighter.
template <class T>
class ROVAN_API vx2dPoint final : public vx2dGeometry<T>
{
public:
    using typename vx2dGeometry<T>::Point;

    vx2dPoint() = default;
    vx2dPoint(T x, T y) : m_point{x, y} {}
    // Explicit, so that bare coordinates don't turn into a visitable object unnoticed.
    explicit vx2dPoint(const Point& point) : m_point(point) {}

    [[nodiscard]] const Point& GetPoint() const noexcept { return m_point; }
    void SetPoint(const Point& point) noexcept { m_point = point; }

    friend vx2dPoint operator+(const vx2dPoint& a, const vx2dPoint& b) { return vx2dPoint(a.m_point + b.m_point); }
    friend vx2dPoint operator-(const vx2dPoint& a, const vx2dPoint& b) { return vx2dPoint(a.m_point - b.m_point); }
    friend vx2dPoint operator-(const vx2dPoint& a) { return vx2dPoint(-a.m_point); }
    // As a friend defined in the class this is no template of its own: T is already fixed, so an
    // int factor such as 2 converts to it.
    friend vx2dPoint operator*(const T& factor, const vx2dPoint& a) { return vx2dPoint(factor * a.m_point); }
    friend vx2dPoint operator*(const vx2dPoint& a, const T& factor) { return factor * a; }
    // Divides each coordinate directly; multiplying by 1 / divisor would round twice.
    friend vx2dPoint operator/(const vx2dPoint& a, const T& divisor)
    {
        return {a.m_point.x / divisor, a.m_point.y / divisor};
    }

    void AcceptVisitor(vx2dGeometryVisitor<T>& visitor) override { visitor.Visit(*this); }
    void AcceptVisitor(vx2dGeometryConstVisitor<T>& visitor) const override { visitor.Visit(*this); }
    [[nodiscard]] vx2dBoundingBox<T> GetBoundingBox() const override { return {m_point, m_point}; }
    [[nodiscard]] Point GetStartPoint() const override { return m_point; }
    [[nodiscard]] Point GetEndPoint() const override { return m_point; }
    [[nodiscard]] bool IsValid(T) const override { return true; }
    [[nodiscard]] T GetLength() const override { return 0; }

private:
    Point m_point;
};

/// The same direction with length 1.
/// @throws vxcadcamException NullVector when both coordinates are exactly 0
template <class T>
[[nodiscard]] vx2dPoint<T> GetUnitVector(const vx2dPoint<T>& vector)
{
    // (3, 4) gives (0.6, 0.8). The argument stays as it is, unlike with vx3dPoint::Normalize.
    return vx2dPoint<T>(GetNormalized(vector.GetPoint()));
}

extern template class vx2dPoint<float>;
extern template class vx2dPoint<double>;

} // namespace cadcam
