/*
 * Tests curves against a disc held as an arc of 360 degrees. The base class splits a curve where
 * it crosses the circle and asks IsInside about each piece, except for an arc on the circle
 * itself, which survives whole.
 */
#include <cadcam/cutters/vx2dCircleCutter.h>

#include <cadcam/curves/meeting/vxIsIntersect.h>
#include <cadcam/values/tolerances.h>

namespace intersect
{

// The arc begins and ends at angle 0, so its single corner lies right of the centre: centre (2, 3)
// and radius 5 give (7, 3).
vx2dCircleCutter::vx2dCircleCutter(const Point& centre, double radius)
    : vx2dCutter({centre - Point{radius, radius}, centre + Point{radius, radius}}, {centre + Point{radius, 0}}),
      m_circle(centre, radius, 0, 360)
{
}

bool vx2dCircleCutter::IsInside(const Point& point) const
{
    const double squaredRadius = m_circle.GetRadius() * m_circle.GetRadius();
    // The limit lies slightly within the circle, so that points on it stay outside despite
    // rounding. With radius 0 it is negative and nothing is inside.
    return GetSquaredLength(point - m_circle.GetCenter()) <
           squaredRadius - (squaredRadius + 1) * cadcam::RelativeRounding;
}

bool vx2dCircleCutter::IsArcOnBoundary(const Arc& arc) const
{
    return arc.GetCenter() == m_circle.GetCenter() && arc.GetRadius() == m_circle.GetRadius();
}

std::vector<double> vx2dCircleCutter::GetIntersectionParameters(const cadcam::vx2dGeometry<double>& curve) const
{
    return cadcam::vxIsIntersect::GetIntersectionParameters(curve, m_circle);
}

} // namespace intersect
