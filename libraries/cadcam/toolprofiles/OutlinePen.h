#pragma once

#include <cadcam/curves/vx2dContour.h>

namespace cadcam
{

/// Draws the half outline of a tool from the tip upwards: x is the radius, y the height above the tip.
class OutlinePen
{
public:
    using Point = vxTPoint2d<double>;

    explicit OutlinePen(const Point& start) : m_end(start) {}

    [[nodiscard]] const Point& GetEnd() const noexcept { return m_end; }

    /// Draws nothing when the point is where the pen is.
    void LineTo(const Point& point);

    /// The arc begins where the angle says, which should be where the pen is. Angles as for vx2dArc.
    void Arc(const Point& centre, double radius, double startAngle, double sweepAngle);

    /// An arc that leaves the pen's place to the right and turns upwards: the corner between an end and a flank. Draws
    /// nothing without a radius.
    void Corner(double radius, double sweepAngle);

    [[nodiscard]] const vx2dContour<double>& GetOutline() const noexcept { return m_outline; }

private:
    vx2dContour<double> m_outline;
    Point m_end;
};

} // namespace cadcam
