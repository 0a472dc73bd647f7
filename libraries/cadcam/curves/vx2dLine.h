/*
 * Holds a line in the plane as two points and works out length and box from them at each call, so
 * SetPoints and Reverse have nothing else to keep in step.
 */
#pragma once

#include <cadcam/curves/vx2dGeometry.h>

#include <cmath>
#include <utility>

namespace cadcam
{

/// The straight way from one point of the plane to another.
template <class T>
class ROVAN_API vx2dLine final : public vx2dGeometry<T>
{
public:
    using typename vx2dGeometry<T>::Point;

    vx2dLine() = default;
    vx2dLine(const Point& start, const Point& end) : m_start(start), m_end(end) {}

    void SetPoints(const Point& start, const Point& end) noexcept
    {
        m_start = start;
        m_end = end;
    }

    // Inside this class *this is a vx2dLine, so overload resolution picks the visitor's function
    // for lines.
    void AcceptVisitor(vx2dGeometryVisitor<T>& visitor) override { visitor.Visit(*this); }
    void AcceptVisitor(vx2dGeometryConstVisitor<T>& visitor) const override { visitor.Visit(*this); }
    [[nodiscard]] vx2dBoundingBox<T> GetBoundingBox() const override { return GetSegmentBoundingBox(m_start, m_end); }
    [[nodiscard]] Point GetStartPoint() const override { return m_start; }
    [[nodiscard]] Point GetEndPoint() const override { return m_end; }
    // The argument is ignored: a line whose ends coincide is valid too, with length 0.
    [[nodiscard]] bool IsValid(T) const override { return true; }
    // From (1, 1) to (4, 5) the difference is (3, 4), its squared length 25 and the result 5.
    [[nodiscard]] T GetLength() const override { return std::sqrt(GetSquaredLength(m_end - m_start)); }
    void Reverse() override { std::swap(m_start, m_end); }

private:
    Point m_start;
    Point m_end;
};

extern template class vx2dLine<float>;
extern template class vx2dLine<double>;

} // namespace cadcam
