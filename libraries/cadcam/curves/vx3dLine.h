/*
 * Holds a line in space as two points and derives length and box from them. GetBoundingBox in the
 * base calls ComputeBoundingBox each time, so the box follows an assignment to the line without a
 * reset here.
 */
#pragma once

#include <cadcam/curves/vx3dGeometry.h>

#include <cmath>
#include <utility>

namespace cadcam
{

/// The straight way from one point in space to another.
template <class T>
class ROVAN_API vx3dLine final : public vx3dGeometry<T>
{
public:
    using typename vx3dGeometry<T>::Point;

    vx3dLine() = default;
    vx3dLine(const Point& start, const Point& end) : m_start(start), m_end(end) {}

    using vx3dGeometry<T>::AcceptVisitor;
    void AcceptVisitor(vx3dGeometryConstVisitor<T>& visitor) const override { visitor.Visit(*this); }
    [[nodiscard]] Point GetStartPoint() const override { return m_start; }
    [[nodiscard]] Point GetEndPoint() const override { return m_end; }
    [[nodiscard]] T GetLength() const override { return std::sqrt(GetSquaredLength(m_end - m_start)); }
    // Replaces the base version, which throws. The box stays the same, as it doesn't depend on the
    // direction.
    void Reverse() override { std::swap(m_start, m_end); }

private:
    [[nodiscard]] vx3dBoundingBox<T> ComputeBoundingBox() const override
    {
        return GetSegmentBoundingBox(m_start, m_end);
    }

    Point m_start;
    Point m_end;
};

extern template class vx3dLine<float>;
extern template class vx3dLine<double>;

} // namespace cadcam
