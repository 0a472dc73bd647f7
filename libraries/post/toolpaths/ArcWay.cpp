/*
 * Turns a fitted arc and the two points it joins into a way that can be cut into chords: the
 * constructor settles centre, climb, widening and angle, and the other methods only read them.
 */
#include <post/toolpaths/ArcWay.h>

#include <post/toolpaths/arcs.h>

#include <cadcam/values/matrices.h>
#include <cadcam/values/tolerances.h>
#include <cadcam/values/vectors.h>

#include <misc/numbers/angles.h>

#include <algorithm>
#include <cmath>
#include <numbers>

namespace post
{

ArcWay::ArcWay(const vxHelixFitInfo& arc, const Point& from, const Point& to)
    : m_from(from),
      m_axis(arc.axis),
      m_centre(cadcam::ProjectPointToPlane(arc.centre, arc.axis, Dot(from, arc.axis))),
      m_height(Dot(to - from, arc.axis)),
      m_radius(GetLength(from - m_centre)),
      m_widening(GetLength(to - m_height * m_axis - m_centre) - m_radius),
      m_angle(GetAngleOnArc(from, to, arc.centre, arc.axis))
{
    if (std::abs(arc.rise) <= cadcam::Rounding)
        return;
    constexpr double WholeTurn = 2 * std::numbers::pi;
    const double expected = std::abs(arc.sweepAngle * m_height / arc.rise) * misc::RadiansPerDegree;
    // Two points can't tell how often a helix winds between them, so whole turns come from the
    // share of the rise: 800 degrees expected and 80 measured add two.
    m_angle += WholeTurn * std::max(0.0, std::round((expected - m_angle) / WholeTurn));
}

double ArcWay::CountPieces(double deviation) const noexcept
{
    constexpr double Most = 1e5;
    if (!(m_radius > deviation))
        return 1;
    // A chord over an angle a strays by radius * (1 - cos(a / 2)): radius 10 and deviation 0.01
    // allow 0.0894, so a quarter turn takes 18 pieces.
    const double longest = 2 * std::acos(1 - deviation / m_radius);
    return std::clamp(std::ceil(m_angle / longest - 1e-9), 1.0, Most);
}

ArcWay::Point ArcWay::GetPoint(double part) const
{
    Point point = m_from;
    point.Transform(GetPlaceAt(part));
    const Point centre = m_centre + part * m_height * m_axis;
    return centre + (1 + part * m_widening / m_radius) * (point - centre);
}

vxMachDef::Matrix ArcWay::GetPlaceAt(double part) const
{
    auto place = cadcam::RotationMatrixAroundAxis(m_axis, part * m_angle * misc::DegreesPerRadian);
    Point centre = m_centre;
    centre.Transform(place);
    // The rotation goes about the origin, so the centre is brought back before the climb is added.
    place.SetTranslation(m_centre - centre + part * m_height * m_axis);
    return place;
}

} // namespace post
