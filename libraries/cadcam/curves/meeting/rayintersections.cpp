/*
 * Classifies a point by the parity of the curves that a level ray from it to the right crosses.
 * GetQueryBox tells which curves matter, Visit takes them one at a time in any order and adds each
 * to at most one of two counters, and GetLocation reads these once all have been visited. A point
 * on the boundary overrides the parity.
 */
#include <cadcam/curves/meeting/rayintersections.h>

#include <cadcam/curves/measuring/vxMinSquaredDistance.h>
#include <cadcam/curves/visitgeometry.h>
#include <cadcam/values/tolerances.h>

#include <misc/numbers/angles.h>

#include <algorithm>
#include <cmath>

namespace cadcam
{
namespace
{

using Box = vx2dBoundingBox<double>;
using Point = vxTPoint2d<double>;

/// Where the curve is at this height.
double GetXAt(double y, const vx2dLine<double>& line)
{
    const Point start = line.GetStartPoint();
    const Point end = line.GetEndPoint();
    return (y - start.y) * (end.x - start.x) / (end.y - start.y) + start.x;
}
// An arc within the box of its end points spans no more than a quarter circle, so the angle of its
// middle tells which half it is in. With radius 5 around the origin and y = 3 the width is 4; an
// arc from 90 to 180 degrees has its middle at 135, which gives x = -4.
double GetXAt(double y, const vx2dArc<double>& arc)
{
    const double height = y - arc.GetCenter().y;
    const double width = std::sqrt(std::max(0.0, arc.GetRadius() * arc.GetRadius() - height * height));
    double middle = arc.GetStartAngle() + arc.GetSweepAngle() / 2;
    misc::NormalizeAngle360(middle);
    const bool isLeftOfCentre = middle >= 90 && middle <= 270;
    return arc.GetCenter().x + (isLeftOfCentre ? -width : width);
}

} // namespace

Box RightRayIntersectionChecker::GetQueryBox() const noexcept
{
    return {{m_point.x - 2 * m_tolerance, m_point.y - m_tolerance}, {Box::Nowhere, m_point.y + m_tolerance}};
}

void RightRayIntersectionChecker::Visit(const vx2dGeometry<double>& curve)
{
    const Point start = curve.GetStartPoint();
    const Point end = curve.GetEndPoint();
    const auto [low, high] = std::minmax({start.y, end.y});
    const auto [left, right] = std::minmax({start.x, end.x});
    const bool isOnLevelCurve = low == m_point.y && high == m_point.y && left <= m_point.x && m_point.x <= right;
    const bool isNearHeight = low - m_tolerance <= m_point.y && m_point.y <= high + m_tolerance;
    if (isOnLevelCurve ||
        (isNearHeight &&
         std::sqrt(std::max(0.0, vxMinSquaredDistance::Calculate(m_point, curve).squaredDistance)) <= m_tolerance))
    {
        ++m_boundaryHits;
        return;
    }

    // A curve that ends at the height of the point counts only with its upper end: see pointlocation.cpp.
    if (!(low < m_point.y && m_point.y <= high) || m_point.x - Rounding > right)
        return;
    // Here low < high, so GetXAt doesn't divide by zero for a line. Of two lines that join at
    // height 2, one from 0 to 2 and one from 2 to 4, only the first gets here for a point at that
    // height.
    const auto isRight = [this](const auto& known) { return GetXAt(m_point.y, known) > m_point.x + m_tolerance; };
    if (left - Rounding > m_point.x || VisitGeometry(
                                           curve,
                                           [&](const vx2dLine<double>& line) { return isRight(line); },
                                           [&](const vx2dArc<double>& arc) { return isRight(arc); }))
        ++m_crossings;
}

PointLocation RightRayIntersectionChecker::GetLocation() const noexcept
{
    if (m_boundaryHits != 0)
        return PointLocation::OnBoundary;
    return m_crossings % 2 == 1 ? PointLocation::Inside : PointLocation::Outside;
}

} // namespace cadcam
