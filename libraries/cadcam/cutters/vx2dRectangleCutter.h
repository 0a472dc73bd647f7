#pragma once

#include <cadcam/curves/vx2dPolyLine.h>
#include <cadcam/cutters/vx2dCutter.h>

namespace intersect
{

/// The points beside a line, up to the half width away from it. Those on the boundary are inside.
class vx2dRectangleCutter final : public vx2dCutter
{
public:
    /// @throws vxcadcamException NullVector when the line has no length
    vx2dRectangleCutter(const Line& line, double halfWidth);

    [[nodiscard]] bool IsInside(const Point& point) const override;

protected:
    [[nodiscard]] bool IsArcOnBoundary(const Arc&) const override { return false; }
    [[nodiscard]] bool IsLineOnBoundary(const Line& line) const override;
    [[nodiscard]] std::vector<double>
    GetIntersectionParameters(const cadcam::vx2dGeometry<double>& curve) const override;

private:
    vx2dRectangleCutter(const Line& line, double halfWidth, const Line& left, const Line& right);

    Line m_line;
    double m_halfWidth;
    Line m_left;
    Line m_right;
    cadcam::vx2dPolyLine<double> m_polygon;
};

} // namespace intersect
