#pragma once

#include <cadcam/curves/vx3dGeometry.h>

#include <utility>

namespace cadcam
{

/// A part of a circle in space. It runs counter-clockwise about its normal, by less than a full turn.
template <class T>
class ROVAN_API vx3dArc final : public vx3dGeometry<T>
{
public:
    using typename vx3dGeometry<T>::Point;

    vx3dArc() = default;

    /// The vectors lead from the centre to the end points. The normal need not have the length 1.
    vx3dArc(const Point& centre, const Point& startVector, const Point& endVector, const Point& normal)
        : m_centre(centre), m_startVector(startVector), m_endVector(endVector), m_normal(normal)
    {
    }

    [[nodiscard]] const Point& GetCenter() const noexcept { return m_centre; }
    [[nodiscard]] const Point& GetStartVector() const noexcept { return m_startVector; }
    [[nodiscard]] const Point& GetEndVector() const noexcept { return m_endVector; }
    [[nodiscard]] const Point& GetNormal() const noexcept { return m_normal; }

    /// In degrees, in [0, 360).
    [[nodiscard]] T GetSweepAngle() const noexcept;

    using vx3dGeometry<T>::AcceptVisitor;
    void AcceptVisitor(vx3dGeometryConstVisitor<T>& visitor) const override { visitor.Visit(*this); }
    [[nodiscard]] Point GetStartPoint() const override { return m_centre + m_startVector; }
    [[nodiscard]] Point GetEndPoint() const override { return m_centre + m_endVector; }
    [[nodiscard]] T GetLength() const override;
    void Reverse() override
    {
        std::swap(m_startVector, m_endVector);
        m_normal = -m_normal;
    }

private:
    /// @throws vxcadcamException NullVector when the normal has no length
    [[nodiscard]] vx3dBoundingBox<T> ComputeBoundingBox() const override;

    Point m_centre;
    Point m_startVector;
    Point m_endVector;
    Point m_normal;
};

extern template class vx3dArc<float>;
extern template class vx3dArc<double>;

} // namespace cadcam
