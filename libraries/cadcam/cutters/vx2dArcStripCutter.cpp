/*
 * Describes the band around an arc as a cutter: an inner and an outer arc about the same centre,
 * joined by a straight line at each end. The constructor derives these four pieces. The other
 * functions use them to tell whether a point lies in the band, whether a curve belongs to its
 * boundary and where a curve meets it.
 */
#include <cadcam/cutters/vx2dArcStripCutter.h>

#include <cadcam/curves/isequal.h>
#include <cadcam/curves/meeting/vxIsIntersect.h>
#include <cadcam/values/tolerances.h>
#include <cadcam/values/vectors.h>

#include <misc/numbers/angles.h>

#include <algorithm>
#include <cmath>
#include <iterator>

namespace intersect
{
namespace
{

using Arc = vx2dCutter::Arc;
using Line = vx2dCutter::Line;

Arc MakeOuterArc(Arc arc, double halfWidth)
{
    // A positive offset leads towards the centre when the sweep is positive and away from it when
    // negative, so the sign must follow the direction.
    arc.Offset(arc.GetSweepAngle() > 0 ? -halfWidth : halfWidth);
    return arc;
}

Arc MakeInnerArc(Arc arc, double halfWidth)
{
    // A radius can't shrink below 0: with radius 3 and half width 5 the inner arc becomes the
    // centre itself, and the band a sector of radius 8.
    if (halfWidth >= arc.GetRadius() - cadcam::Rounding)
        return {arc.GetCenter(), 0, arc.GetStartAngle(), arc.GetSweepAngle(), arc.GetCenter(), arc.GetCenter()};
    arc.Offset(arc.GetSweepAngle() > 0 ? halfWidth : -halfWidth);
    return arc;
}

vx2dCutter::Box MakeBox(const Arc& inner, const Arc& outer)
{
    // The outer box alone isn't enough: for a narrow sector it leaves out the centre.
    vx2dCutter::Box box = inner.GetBoundingBox();
    box.Extend(outer.GetBoundingBox());
    return box;
}

} // namespace

// Delegates so that each arc is made just once, though the base and the members both need them.
vx2dArcStripCutter::vx2dArcStripCutter(const Arc& arc, double halfWidth)
    : vx2dArcStripCutter(MakeInnerArc(arc, halfWidth), MakeOuterArc(arc, halfWidth))
{
}

vx2dArcStripCutter::vx2dArcStripCutter(const Arc& inner, const Arc& outer)
    : vx2dCutter(MakeBox(inner, outer),
                 {inner.GetStartPoint(), inner.GetEndPoint(), outer.GetStartPoint(), outer.GetEndPoint()}),
      m_inner(inner),
      m_outer(outer),
      m_startLine(inner.GetStartPoint(), outer.GetStartPoint()),
      m_endLine(inner.GetEndPoint(), outer.GetEndPoint())
{
}

bool vx2dArcStripCutter::IsInside(const Point& point) const
{
    const double sweep = m_outer.GetSweepAngle();
    // Measures from the lower angle, whichever way the arc runs. Start 30 with sweep -60 gives
    // -30, then 330; a point at 10 becomes 370 and passes, as the limit is 390.
    double low = m_outer.GetStartAngle() + std::min(0.0, sweep);
    misc::NormalizeAngle360(low);

    const Point arm = point - m_outer.GetCenter();
    double angle = cadcam::GetAngleDeg(arm);
    if (angle < low - cadcam::Rounding)
        angle += 360;
    const double distance = GetLength(arm);
    return angle <= low + std::abs(sweep) + cadcam::Rounding && distance <= m_outer.GetRadius() + cadcam::Rounding &&
           distance >= m_inner.GetRadius() - cadcam::Rounding;
}

bool vx2dArcStripCutter::IsArcOnBoundary(const Arc& arc) const
{
    // Compares the circles, not the angles.
    return arc.GetCenter() == m_outer.GetCenter() &&
           (arc.GetRadius() == m_outer.GetRadius() || arc.GetRadius() == m_inner.GetRadius());
}

bool vx2dArcStripCutter::IsLineOnBoundary(const Line& line) const
{
    const bool isRing = std::abs(m_outer.GetSweepAngle()) >= 360; // where it joins itself, there is no boundary
    return !isRing && (IsEqual(line, m_startLine, true) || IsEqual(line, m_endLine, true));
}

std::vector<double> vx2dArcStripCutter::GetIntersectionParameters(const cadcam::vx2dGeometry<double>& curve) const
{
    const cadcam::vx2dGeometry<double>* const boundary[] = {&m_inner, &m_outer, &m_startLine, &m_endLine};
    std::vector<double> parameters;
    // The results follow the order of the pieces, not of the curve, and a corner can appear twice,
    // once for its arc and once for its line.
    for (const auto* piece : boundary)
        std::ranges::copy(cadcam::vxIsIntersect::GetIntersectionParameters(curve, *piece),
                          std::back_inserter(parameters));
    return parameters;
}

} // namespace intersect
