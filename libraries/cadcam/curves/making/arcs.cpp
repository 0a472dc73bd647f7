/*
 * Builds arcs through three points or between two lines. For three points the centre comes from
 * crossing two bisectors, and points without a usable arc end as a line, null or an exception. For
 * two lines, CreateTangentArc takes the given centre or derives one from the normals at the facing
 * ends, then checks it against both lines and the arc against the expected radius.
 */
#include <cadcam/curves/making/arcs.h>

#include <cadcam/curves/measuring/vxMinSquaredDistance.h>
#include <cadcam/curves/meeting/vxIsIntersect.h>
#include <cadcam/values/tolerances.h>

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
    const Point middle = 0.5 * (a + b);
    return {middle, middle + Point{b.y - a.y, -(b.x - a.x)}};
}

[[noreturn]] void ThrowNoArc(std::u16string_view reason)
{
    throw misc::vxException(0, u"Arc creator - " + misc::vxstring(reason));
}

/// The point that lies straight beside the end of the first line and the start of the second one.
Point GetTangentArcCenter(const Line& line1, const Line& line2)
{
    const Point end = line1.GetEndPoint();
    const Point start = line2.GetStartPoint();
    const Point direction1 = end - line1.GetStartPoint();
    const Point direction2 = line2.GetEndPoint() - start;
    const auto getNormal = [](const Point& foot, const Point& direction)
    { return Line(foot, foot + Point{-direction.y, direction.x}); };
    // Lines that aren't parallel have normals that cross, and the centre can only be there: for
    // (0, 0) to (2, 0) and (3, 1) to (3, 3), the normals x = 2 and y = 1 meet at (2, 1).
    if (std::abs(Cross(direction1, direction2)) > Rounding)
    {
        const auto crossing =
            vxIsIntersect::IntersectInfiniteLines(getNormal(end, direction1), getNormal(start, direction2));
        if (crossing)
            return crossing->point;
    }
    else if (std::abs(Dot(direction1, start - end)) <= Rounding)
        return 0.5 * (end + start);
    // Parallel lines get here unless they end side by side; only then does a half circle join
    // them, with its centre halfway between the ends.
    ThrowNoArc(u"the center cannot be computed");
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
    // The sign tells on which side of the chord the second point lies: (1, 0), (0, 1), (-1, 0)
    // gives 2, so the arc runs counterclockwise.
    return {GetCircleCenter(p1, p2, p3), p1, p3, Cross(p1 - p3, p2 - p3) < 0};
}

misc::vxAutoPointer<vx2dGeometry<double>> CreateCurveThroughThreePoints(const Point& p1, const Point& p2,
                                                                        const Point& p3)
{
    if (p1 == p3 && p1 == p2)
        return {};
    if (p1 == p3)
        return misc::MakeAutoPointer<Arc>(CreateArcThroughThreePoints(p1, p2, p3));

    // This can't be zero in the division below, because three points at the origin are equal and
    // have already returned null.
    const double scale =
        std::max({std::abs(p1.x), std::abs(p1.y), std::abs(p2.x), std::abs(p2.y), std::abs(p3.x), std::abs(p3.y)});
    const double tolerance = (scale * scale + 1) * RelativeRounding;
    if (std::abs(Cross(p2 - p1, p3 - p1)) > tolerance)
    {
        const Arc arc = CreateArcThroughThreePoints(p1, p2, p3);
        if (arc.GetRadius() / scale <= 1000)
            return misc::MakeAutoPointer<Arc>(arc);
        return misc::MakeAutoPointer<Line>(p1, p3);
    }
    const bool isBetween = Dot(p3 - p1, p2 - p1) >= -tolerance && Dot(p3 - p1, p3 - p2) >= -tolerance;
    return isBetween ? misc::MakeAutoPointer<Line>(p1, p3) : misc::vxAutoPointer<Line>();
}

std::optional<Circle> CalculateCircleThroughPoints(const Point& a, const Point& b, const Point& c) noexcept
{
    const Point ca = a - c;
    const Point bc = c - b;
    // The bracket equals the squared cross product of the two sides. For (0, 0), (2, 0), (0, 2)
    // the divisor is -32, the weights are 0, 0.5 and 0.5, and the centre is (1, 1).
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

std::optional<Arc> CreateTangentArc(const Line& line1, const Line& line2, double radius, double tolerance,
                                    const std::optional<Point>& centre, bool allowClockwise)
{
    const Point arcCentre = centre ? *centre : GetTangentArcCenter(line1, line2);
    const auto getDistance = [&arcCentre](const Line& line)
    { return std::sqrt(std::max(0.0, vxMinSquaredDistance::Calculate(arcCentre, line).squaredDistance)); };
    // Crossing normals alone don't put the centre equally far from both lines, and a given centre
    // may be anywhere, so both need this test.
    if (std::abs(getDistance(line1) - getDistance(line2)) > tolerance)
        ThrowNoArc(u"computed radii are different");

    const Point start = line1.GetEndPoint();
    const Point end = line2.GetStartPoint();
    if (GetSquaredLength(end - start) <= Rounding * Rounding)
        return std::nullopt;
    // A positive cross product puts the centre to the right of the first line. The arc must then
    // run clockwise to go on in the direction of that line.
    const bool isCentreRight = Cross(start - line1.GetStartPoint(), start - arcCentre) > 0;
    Arc arc(arcCentre, start, end, isCentreRight);
    if (std::abs(arc.GetRadius() - radius) > tolerance)
        ThrowNoArc(u"calculated and given radii are different");
    if (!allowClockwise && arc.GetSweepAngle() < -Rounding)
        arc.Reverse();
    return arc;
}

} // namespace cadcam
