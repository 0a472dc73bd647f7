#pragma once

#include <cadcam/cutters/vx2dCutter.h>

namespace intersect
{

/// The points that lie beside an arc as seen from its centre, up to the half width away from it. Those on the boundary
/// are inside. When the half width is the radius or more, the strip is a sector that begins at the centre.
class vx2dArcStripCutter final : public vx2dCutter
{
public:
    /// @throws vxcadcamException NullVector for an arc without radius
    vx2dArcStripCutter(const Arc& arc, double halfWidth);

    [[nodiscard]] bool IsInside(const Point& point) const override;

protected:
    [[nodiscard]] bool IsArcOnBoundary(const Arc& arc) const override;
    [[nodiscard]] bool IsLineOnBoundary(const Line& line) const override;
    [[nodiscard]] std::vector<double>
    GetIntersectionParameters(const cadcam::vx2dGeometry<double>& curve) const override;

private:
    vx2dArcStripCutter(const Arc& inner, const Arc& outer);

    Arc m_inner; ///< without radius for a sector
    Arc m_outer;
    Line m_startLine;
    Line m_endLine;
};

} // namespace intersect
