#include <cadcam/tools/revolved/degrees.h>
#include <cadcam/tools/special/OpticDiamondFaces.h>

#include <cmath>

namespace cadcam
{

using degrees::Cos, degrees::Sin, degrees::Tan;
using Point = ClearanceSurface::Point;

ClearanceSurface::ClearanceSurface(const vxOpticDiamondTool::Shape& shape)
{
    const double clearance = shape.clearanceAngle;
    const bool isCone = shape.clearanceType == 0;
    const double distance = shape.radius / Cos(isCone ? shape.rakeAngle : clearance + shape.rakeAngle);
    m_centre = {-Sin(shape.rakeAngle) * distance, 0, Cos(shape.rakeAngle) * distance};
    m_axis = isCone ? Point{1, 0, 0} : Point{Cos(clearance), 0, -Sin(clearance)};
    m_down = isCone ? Point{0, 0, -1} : Point{-Sin(clearance), 0, -Cos(clearance)};
    m_slope = isCone ? Tan(clearance) : 0;
    m_radius = isCone ? shape.radius + m_slope * m_centre.x : shape.radius;
}

ClearanceSurface::Plane ClearanceSurface::GetTangentPlane(double angle) const
{
    return {GetDirection(angle) - m_slope * m_axis, GetEdgePoint(angle)};
}

ClearanceSurface::Plane ClearanceSurface::GetPlaneAcross(double angle) const
{
    return {Cross({0, 1, 0}, m_axis + m_slope * GetDirection(angle)), GetEdgePoint(angle)};
}

std::optional<Point> ClearanceSurface::Intersect(const Point& start, const Point& direction) const
{
    // Points at x along the axis lie m_radius + m_slope * x away from it. Both sides squared make up
    // a * t^2 + b * t + c = 0.
    const Point offset = start - m_centre;
    const double along = Dot(direction, m_axis);
    const double startAlong = Dot(offset, m_axis);
    const double startRadius = m_radius + m_slope * startAlong;
    const double a = Dot(direction, direction) - along * along * (1 + m_slope * m_slope);
    const double b = 2 * (Dot(offset, direction) - startAlong * along - startRadius * m_slope * along);
    const double c = Dot(offset, offset) - startAlong * startAlong - startRadius * startRadius;
    if (a == 0)
        return b == 0 ? std::nullopt : std::optional(start + (-c / b) * direction);
    const double half = b / a / 2;
    const double square = half * half - c / a;
    if (square < 0)
        return std::nullopt;
    return start + (-half - std::sqrt(square)) * direction;
}

Point ClearanceSurface::GetDirection(double angle) const
{
    return Cos(angle) * m_down + Sin(angle) * Cross(m_axis, m_down);
}

Point ClearanceSurface::GetEdgePoint(double angle) const
{
    return m_centre + m_radius * GetDirection(angle);
}

OpticDiamondFaces::OpticDiamondFaces(const vxOpticDiamondTool::Shape& shape)
    : clearance(shape),
      front({1, 0, 0}, clearance.GetCentre()),
      back({-1, 0, 0}, {clearance.GetCentre().x - shape.thickness, 0, 0}),
      left({0, -1, 0}, {0, -shape.width / 2, 0}),
      right({0, 1, 0}, {0, shape.width / 2, 0}),
      top({0, 0, 1}, {0, 0, shape.length}),
      rakeFace({Cos(shape.rakeAngle), 0, Sin(shape.rakeAngle)}, clearance.GetCentre()),
      edgeLevel({0, 0, 1}, clearance.GetCentre()),
      section(shape.tiltMode == 0 ? Point{0, 1, 0} : Point{-Sin(shape.clearanceAngle), Cos(shape.clearanceAngle), 0},
              {})
{
}

} // namespace cadcam
