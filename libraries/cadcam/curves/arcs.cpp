/*
 * Finds circles and arcs from three points. The centre is where two perpendicular bisectors cross;
 * CreateArcThroughThreePoints adds the direction, and CreateCurveThroughThreePoints first decides
 * whether the points bend enough for an arc. CalculateCircleThroughPoints uses weighted means
 * instead and reports failure as an empty result, not as an exception.
 */
#include <cadcam/curves/arcs.h>

#include <cadcam/curves/vxIsIntersect.h>

#include <algorithm>
#include <cmath>

namespace cadcam
{
namespace
{

using Point = vxTPoint2d<double>;
using Arc = vx2dArc<double>;
using Line = vx2dLine<double>;

/// All points that are as far from a as from b.
Line GetBisector(const Point& a, const Point& b)
{
    // The second point follows from the way from a to b, turned right by 90 degrees: for (0, 0)
    // and (2, 0) the line leads from (1, 0) to (1, -2).
    const Point middle = 0.5 * (a + b);
    return {middle, middle + Point{b.y - a.y, -(b.x - a.x)}};
}

} // namespace

Point GetCircleCenter(const Point& p1, const Point& p2, const Point& p3)
{
    const auto centre = vxIsIntersect::IntersectInfiniteLines(GetBisector(p1, p2), GetBisector(p1, p3));
    if (!centre)
        throw misc::vxException(0, u"GetCircleCenter trough tree points failed.");
    return centre->point;
}

Arc CreateArcThroughThreePoints(const Point& p1, const Point& p2, const Point& p3)
{
    if (p1 == p3)
        return {0.5 * (p1 + p2), 0.5 * GetLength(p1 - p2), 0, 360};
    if (p1 == p2 || p2 == p3)
        throw misc::vxException(0, u"Impossible to create arc through three points where some points coincide.");
    return {GetCircleCenter(p1, p2, p3), p1, p3, Cross(p1 - p3, p2 - p3) < 0};
}

misc::vxAutoPointer<vx2dGeometry<double>> CreateCurveThroughThreePoints(const Point& p1, const Point& p2,
                                                                        const Point& p3)
{
    if (p1 == p3 && p1 == p2)
        return {};
    if (p1 == p3)
        return misc::MakeAutoPointer<Arc>(CreateArcThroughThreePoints(p1, p2, p3));

    const double scale =
        std::max({std::abs(p1.x), std::abs(p1.y), std::abs(p2.x), std::abs(p2.y), std::abs(p3.x), std::abs(p3.y)});
    // Cross products grow with the square of the coordinates, so the tolerance does too; for
    // coordinates up to 10 it is 1.01e-10.
    const double tolerance = (scale * scale + 1) * 1e-12;
    if (std::abs(Cross(p2 - p1, p3 - p1)) > tolerance)
    {
        const Arc arc = CreateArcThroughThreePoints(p1, p2, p3);
        if (arc.GetRadius() / scale <= 1000)
            return misc::MakeAutoPointer<Arc>(arc);
        return misc::MakeAutoPointer<Line>(p1, p3);
    }
    // The second point must not lie before the first or beyond the third: (0, 0), (3, 0), (2, 0)
    // gives -2 for the second product, and so null.
    const bool isBetween = Dot(p3 - p1, p2 - p1) >= -tolerance && Dot(p3 - p1, p3 - p2) >= -tolerance;
    return isBetween ? misc::MakeAutoPointer<Line>(p1, p3) : misc::vxAutoPointer<Line>();
}

std::optional<Circle> CalculateCircleThroughPoints(const Point& a, const Point& b, const Point& c) noexcept
{
    const Point ca = a - c;
    const Point bc = c - b;
    const double divisor =
        -2 * (GetSquaredLength(ca) * GetSquaredLength(bc) - Dot(ca, bc) * Dot(ca, bc)); // 0 for parallel sides
    if (divisor == 0)
        return std::nullopt;

    // The centre as the mean of the points, each with its own weight.
    const double weightOfA = Dot(b - a, ca) * GetSquaredLength(bc) / divisor;
    const double weightOfB = Dot(b - a, bc) * GetSquaredLength(ca) / divisor;
    const Point centre = weightOfA * a + weightOfB * b + (1 - weightOfA - weightOfB) * c;
    return Circle{centre, GetLength(a - centre)};
}

} // namespace cadcam
