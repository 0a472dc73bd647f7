#pragma once

#include <cadcam/curves/vx2dContour.h>

namespace cadcam
{

/// Draws the half outline of a tool from the tip upwards: x is the radius, y the height above the tip. Every piece
/// begins exactly where the last one ended; pieces without a length are left out. Angles are in degrees.
class OutlinePen
{
public:
    using Point = vxTPoint2d<double>;

    explicit OutlinePen(const Point& start) : m_end(start) {}

    [[nodiscard]] const Point& GetEnd() const noexcept { return m_end; }
    [[nodiscard]] const vx2dContour<double>& GetOutline() const noexcept { return m_outline; }

    void LineTo(const Point& point);

    /// Widens up to the radius, or not at all when the outline is wider already.
    /// @param angle between the cone and the axis
    void ConeTo(double radius, double angle);

    /// Goes up to the height, or not at all when the outline is higher already.
    /// @param lean outwards from the axis; negative inwards
    void FlankTo(double height, double lean = 0);

    /// The corner between an end and a flank: leaves the pen's place outwards and turns upwards.
    void Corner(double radius, double sweep);

    /// A flat end as far as the radius, with a rounded corner. One that is larger than the end makes a ball.
    void RoundedEnd(double radius, double cornerRadius, double sweep);

    /// Turns counter-clockwise about the centre, less than half a turn, until the point lies straight ahead from there,
    /// and goes on to it.
    void ArcTo(const Point& point, const Point& centre);

    void Arc(const Point& centre, double radius, double startAngle, double sweep);

private:
    vx2dContour<double> m_outline;
    Point m_end;
};

} // namespace cadcam
