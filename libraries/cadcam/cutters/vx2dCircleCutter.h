/*
 * A round cutter that leaves curves on its own rim alone, in contrast to the strip and rectangle
 * cutters, whose boundary counts as inside.
 */
#pragma once

#include <cadcam/cutters/vx2dCutter.h>

namespace intersect
{

/// A disc. Points on the circle are outside.
class vx2dCircleCutter final : public vx2dCutter
{
public:
    vx2dCircleCutter(const Point& centre, double radius);

    [[nodiscard]] bool IsInside(const Point& point) const override;

protected:
    [[nodiscard]] bool IsArcOnBoundary(const Arc& arc) const override;
    // No straight line coincides with a circle.
    [[nodiscard]] bool IsLineOnBoundary(const Line&) const override { return false; }
    [[nodiscard]] std::vector<double>
    GetIntersectionParameters(const cadcam::vx2dGeometry<double>& curve) const override;

private:
    // A full turn from angle 0, for both the crossings and the comparison of centre and radius.
    Arc m_circle;
};

} // namespace intersect
