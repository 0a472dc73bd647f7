/*
 * Moves contours into a shifted and scaled coordinate system for calculation and brings the
 * results back. The constructor derives one origin and one factor from the common bounding box and
 * the reach; Enter applies them and Leave inverts them, so a result must leave through the same
 * frame that its input entered. Both build new elements and keep those they are given unchanged.
 */
#include <cadcam/offset/WorkingFrame.h>

#include <cadcam/curves/making/flattening.h>
#include <cadcam/curves/visitgeometry.h>
#include <cadcam/values/tolerances.h>

#include <algorithm>
#include <cmath>

namespace cadcam
{
namespace
{

using Arc = vx2dArc<double>;
using Box = vx2dBoundingBox<double>;
using Contour = vx2dContour<double>;
using Line = vx2dLine<double>;
using Point = vxTPoint2d<double>;

/// The difference of two numbers of which neither is more than twice the other is exact.
double GetExactOrigin(double min, double max) noexcept
{
    // Each axis is judged by itself. From 1000 to 1500 the origin becomes 1250 and coordinates end
    // up between -250 and 250; from 10 to 30 it stays 0, because 30 is more than twice 10.
    const bool areClose = (min > 0 && max <= 2 * min) || (max < 0 && min >= 2 * max);
    return areClose ? min + (max - min) / 2 : 0;
}

/// The arc keeps its own ends unless coordinates far from the origin have made them rougher than it allows.
Arc MakeArc(const Point& centre, double radius, const Arc& angles, const Point& start, const Point& end)
{

    // Built from the angles alone first, to see how far the ends they give lie from the given
    // ones.
    const Arc arc(centre, radius, angles.GetStartAngle(), angles.GetSweepAngle());
    const bool fits = GetLength(arc.GetStartPoint() - start) <= RelativeRounding * (1 + radius) &&
                      GetLength(arc.GetEndPoint() - end) <= RelativeRounding * (1 + radius);
    return fits ? Arc(centre, radius, angles.GetStartAngle(), angles.GetSweepAngle(), start, end) : arc;
}

} // namespace

WorkingFrame::WorkingFrame(const std::vector<Contour>& contours, double reach)
{
    Box box;
    for (const Contour& contour : contours)
        box.Extend(contour.GetBoundingBox());
    if (box.IsInitialized())
        m_origin = {GetExactOrigin(box.min.x, box.max.x), GetExactOrigin(box.min.y, box.max.y)};
    double size = reach;
    // The reach is added to the larger side of each axis, so curves moved outwards by that much
    // still count towards the size.
    for (const Point& corner : {box.min - m_origin, box.max - m_origin})
        size = std::max({size, std::abs(corner.x) + reach, std::abs(corner.y) + reach});
    // A size of 300 has the binary exponent 8, so the factor is 64 / 256 = 0.25 and 300 becomes
    // 75. The largest coordinate thus lands between 64 and 128, and scaling changes only
    // exponents.
    m_factor = std::ldexp(Size / 2, -std::ilogb(size));
}

Contour WorkingFrame::Enter(const Contour& contour) const
{
    const auto enter = [this](const Point& point) { return m_factor * (point - m_origin); };
    Contour entered;
    for (const auto& element : vx2dContourUtils::FlattenContour(contour).GetElements())
        VisitGeometry(
            *element,
            [&](const vx2dPoint<double>& point) { entered.PushBack(vx2dPoint<double>(enter(point.GetPoint()))); },
            [&](const Line& line) { entered.PushBack(Line(enter(line.GetStartPoint()), enter(line.GetEndPoint()))); },
            [&](const Arc& arc)
            {
                entered.PushBack(MakeArc(enter(arc.GetCenter()),
                                         m_factor * arc.GetRadius(),
                                         arc,
                                         enter(arc.GetStartPoint()),
                                         enter(arc.GetEndPoint())));
            });
    return entered;
}

Contour WorkingFrame::Leave(const Contour& contour) const
{
    // The inverse of a power of two is exact, so only adding the origin can round.
    const auto leave = [this](const Point& point) { return (1 / m_factor) * point + m_origin; };
    Contour left;
    for (const auto& element : contour.GetElements())
    {
        const Point start = leave(element->GetStartPoint());
        const Point end = leave(element->GetEndPoint());
        // Rounding can make the two ends one. Equal points inside stay equal outside, so leaving
        // the element out opens no gap between its neighbours.
        if (start == end)
            continue;
        VisitGeometry(
            *element,
            [&](const Line&) { left.PushBack(Line(start, end)); },
            [&](const Arc& arc)
            {
                left.PushBack(Arc(leave(arc.GetCenter()),
                                  arc.GetRadius() / m_factor,
                                  arc.GetStartAngle(),
                                  arc.GetSweepAngle(),
                                  start,
                                  end));
            });
    }
    return left;
}

} // namespace cadcam
