#pragma once

#include <cadcam/curves/vx2dGeometry.h>

namespace cadcam
{

/// A part of a circle in the plane, or a whole one. Angles are in degrees, counter-clockwise from the x axis.
///
/// The start angle lies in 0 to 360. The sweep lies in -360 to 360, runs clockwise when it is negative, and makes a
/// full circle at either limit. Values outside raise misc::vxRangeException<T> and leave the arc as it was.
template <class T>
class ROVAN_API vx2dArc final : public vx2dGeometry<T>
{
public:
    using typename vx2dGeometry<T>::Point;

    vx2dArc() = default;
    vx2dArc(const Point& centre, T radius, T startAngle, T sweepAngle);

    /// For end points that are known more exactly than the angles tell: the arc keeps them bit for bit until it is
    /// changed.
    /// @throws misc::vxException "...: Arc end points are in conflict with other data."
    vx2dArc(const Point& centre, T radius, T startAngle, T sweepAngle, const Point& start, const Point& end);

    /// Keeps the end points bit for bit, too. When they are the same, the clockwise arc is a full circle and the other
    /// one has no length.
    /// @throws misc::vxException "Provided start/end points to Arc constructor are in different distance from center."
    vx2dArc(const Point& centre, const Point& start, const Point& end, bool isClockwise);

    [[nodiscard]] const Point& GetCenter() const noexcept { return m_centre; }
    [[nodiscard]] T GetRadius() const noexcept { return m_radius; }
    [[nodiscard]] T GetStartAngle() const noexcept;
    [[nodiscard]] T GetSweepAngle() const noexcept { return m_isReversed ? -m_sweepAngle : m_sweepAngle; }
    [[nodiscard]] bool IsClockwise() const noexcept { return GetSweepAngle() < 0; }

    /// On the circle, whether the arc gets there or not.
    /// @param angle from -360 to 720; at quarter turns the point lies exactly beside or above the centre
    [[nodiscard]] Point GetPointAtAngle(T angle) const noexcept;

    /// Each leaves the other two values as they are and works out new end points.
    void SetRadius(T radius);
    void SetStartAngle(T angle);
    void SetSweepAngle(T angle);

    /// Moves the arc to the left of its direction of travel; to the right for a negative distance. Beyond the centre it
    /// goes on growing on the other side.
    /// @throws vxcadcamException NullVector for an arc without radius
    void Offset(T distance);

    /// Moves centre and end points alike, so that the end points keep their exact distance.
    void Translate(const Point& vector) noexcept;

    void AcceptVisitor(vx2dGeometryVisitor<T>& visitor) override { visitor.Visit(*this); }
    void AcceptVisitor(vx2dGeometryConstVisitor<T>& visitor) const override { visitor.Visit(*this); }
    [[nodiscard]] vx2dBoundingBox<T> GetBoundingBox() const override;
    [[nodiscard]] Point GetStartPoint() const override { return m_start; }
    [[nodiscard]] Point GetEndPoint() const override { return m_end; }
    [[nodiscard]] bool IsValid(T) const override { return true; }
    [[nodiscard]] T GetLength() const override;
    void Reverse() override;

private:
    [[nodiscard]] bool IsFullCircle() const noexcept;
    void SetAngles(T startAngle, T sweepAngle);
    void UpdateEndPoints() noexcept;

    Point m_centre;
    T m_radius = 0;
    T m_startAngle = 0;
    T m_sweepAngle = 0;
    bool m_isReversed = false; ///< runs from the end of these angles to their start
    Point m_start;
    Point m_end;
};

extern template class vx2dArc<float>;
extern template class vx2dArc<double>;

} // namespace cadcam
