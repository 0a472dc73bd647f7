/*
 * Turns the shape of a diamond tool into the planes and the curved surface that bound it.
 * ClearanceSurface treats cone and cylinder alike, by a centre, an axis and a radius that changes
 * by m_slope along the axis; a cylinder has slope 0. OpticDiamondFaces builds that surface first
 * and places several planes by its centre.
 */
#include <cadcam/tools/special/OpticDiamondFaces.h>

#include <misc/numbers/fasttrigonometry.h>

#include <cmath>

namespace cadcam
{

using misc::CosDeg;
using misc::SinDeg;
using misc::TanDeg;
using Point = ClearanceSurface::Point;

ClearanceSurface::ClearanceSurface(const vxOpticDiamondTool::Shape& shape)
{
    const double clearance = shape.clearanceAngle;
    const bool isCone = shape.clearanceType == 0;
    // This distance from the origin puts the centre on the rake plane and the tip on the surface.
    // For a cone of radius 1 with a rake of 30 it is 1 / 0.866 = 1.1547, and the centre (-0.577,
    // 0, 1).
    const double distance = shape.radius / CosDeg(isCone ? shape.rakeAngle : clearance + shape.rakeAngle);
    m_centre = {-SinDeg(shape.rakeAngle) * distance, 0, CosDeg(shape.rakeAngle) * distance};
    m_axis = isCone ? Point{1, 0, 0} : Point{CosDeg(clearance), 0, -SinDeg(clearance)};
    m_down = isCone ? Point{0, 0, -1} : Point{-SinDeg(clearance), 0, -CosDeg(clearance)};
    m_slope = isCone ? TanDeg(clearance) : 0;
    // Gives the cone the radius of the shape at x = 0, where the tip is. With the centre at x =
    // -0.577, radius 1 and clearance 10 the result is 1 - 0.1763 * 0.577 = 0.898.
    m_radius = isCone ? shape.radius + m_slope * m_centre.x : shape.radius;
}

ClearanceSurface::Plane ClearanceSurface::GetTangentPlane(double angle) const
{
    // The slope tips the normal so that it stays perpendicular to the surface's straight line,
    // m_axis + m_slope * direction.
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
    // The smaller t is taken, so the direction decides which of two crossings comes back. From 3
    // above the centre straight down onto a level cylinder of radius 1, half is -3 and square is
    // 1, so t is 2.
    return start + (-half - std::sqrt(square)) * direction;
}

Point ClearanceSurface::GetDirection(double angle) const
{
    return CosDeg(angle) * m_down + SinDeg(angle) * Cross(m_axis, m_down);
}

Point ClearanceSurface::GetEdgePoint(double angle) const
{
    return m_centre + m_radius * GetDirection(angle);
}

// The surface has to stay the first member, because planes after it read its centre while they are
// initialised.
OpticDiamondFaces::OpticDiamondFaces(const vxOpticDiamondTool::Shape& shape)
    : clearance(shape),
      front({1, 0, 0}, clearance.GetCentre()),
      back({-1, 0, 0}, {clearance.GetCentre().x - shape.thickness, 0, 0}),
      left({0, -1, 0}, {0, -shape.width / 2, 0}),
      right({0, 1, 0}, {0, shape.width / 2, 0}),
      top({0, 0, 1}, {0, 0, shape.length}),
      rakeFace({CosDeg(shape.rakeAngle), 0, SinDeg(shape.rakeAngle)}, clearance.GetCentre()),
      edgeLevel({0, 0, 1}, clearance.GetCentre()),
      section(shape.tiltMode == 0 ? Point{0, 1, 0}
                                  : Point{-SinDeg(shape.clearanceAngle), CosDeg(shape.clearanceAngle), 0},
              {})
{
}

} // namespace cadcam
