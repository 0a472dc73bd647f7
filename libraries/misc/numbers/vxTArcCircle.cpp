/*
 * Builds arcs in space from three points or from two points and a bulge. Both ways find the
 * centre, the radius and the sweep, then have MakeArcCoordSystem lay the first axis from the
 * centre to the start point, which is why the start angle is 0. GetArcSweepAngle works on vectors
 * from the centre, so the centre has to be known before it is called.
 */
#include <misc/numbers/vxTArcCircle.h>

#include <misc/core/vxException.h>

#include <cmath>
#include <numbers>

namespace geoDef
{
namespace
{

using std::numbers::pi;
constexpr double Tolerance = 1e-12;

[[noreturn]] void Fail(const char16_t* text)
{
    throw misc::vxException(0, text);
}

// Serves points and vectors from the centre alike, since only differences count. Start and end may
// coincide here: GetArcSweepAngle takes that as a full circle.
void CheckInnerPoint(const Vector& start, const Vector& inner, const Vector& end)
{
    if ((start - inner).GetLength() <= Tolerance || (end - inner).GetLength() <= Tolerance)
        Fail(u"Inner point is equal with start point or end point.");
}

} // namespace

vxTArcCircle<double> MakeArcCircleFrom3Points(const Vector& start, const Vector& inner, const Vector& end,
                                              vxTSpaceLocation<double>::Parent parent)
{
    CheckInnerPoint(start, inner, end);
    const Vector centre = GetCircleCenter(start, inner, end);
    const Vector toStart = start - centre;
    const double sweep = GetArcSweepAngle(toStart, inner - centre, end - centre);
    const Vector normal = Cross(inner - start, end - inner); // the points follow one another counter-clockwise about it
    // The length isn't 0 here, because GetCircleCenter has already thrown for points on one line.
    const auto system = MakeArcCoordSystem(toStart, 1 / normal.GetLength() * normal, centre);
    return {{toStart.GetLength(), 0, sweep}, system, std::move(parent)};
}

vxTArcCircle<double> MakeArcCircleFromBulge(const Vector& start, const Vector& end, const Vector& normal, double bulge,
                                            vxTSpaceLocation<double>::Parent parent)
{
    if (std::abs(Dot(normal, start - end)) > Tolerance)
        Fail(u"start and end point must be in the same plane defined by normalToPlane");
    const double magnitude = std::abs(bulge);
    if (magnitude <= Tolerance)
        Fail(u"Zero bulge factor not allowed");

    const double chord = (start - end).GetLength();
    // The bulge's magnitude is the tangent of a quarter of the sweep. A chord of 4 with 0.5 gives
    // the radius 4 / 2 * 1.25 = 2.5; with 1 it is half the chord, a half circle.
    const double radius = chord / (4 * magnitude) * (magnitude * magnitude + 1);
    const double sweep = 4 * std::atan(magnitude);
    const Vector along = (end - start).GetNormalized();
    const Vector across = Cross(normal, along).GetNormalized();
    // The signed distance of the centre from the middle of the chord. For a chord of 4 and 0.5 it
    // is 1.5, which fits the radius: 2² + 1.5² = 2.5². Above 1 it turns negative and the centre
    // changes sides.
    const double height = (1 / magnitude - magnitude) * 0.25 * chord;
    const Vector centre = start + chord / 2 * along + height * across;
    return {{radius, 0, bulge > 0 ? sweep : sweep - 2 * pi},
            MakeArcCoordSystem(start - centre, normal.GetNormalized(), centre),
            std::move(parent)};
}

Vector GetCircleCenter(const Vector& p1, const Vector& p2, const Vector& p3)
{
    // Seen from the middle point, so that a flat arc far from the origin keeps its digits.
    const Vector a = p1 - p2;
    const Vector b = p3 - p2;
    const Vector normal = Cross(a, b);
    // Only an exact 0 counts as a straight line; points that are nearly on one give a very large
    // circle.
    const double divisor = 2 * Dot(normal, normal);
    if (divisor == 0)
        Fail(u"Passed points does not define an circle.");
    return p2 + 1 / divisor * Cross(Dot(a, a) * b - Dot(b, b) * a, normal);
}

double GetArcSweepAngle(const Vector& start, const Vector& inner, const Vector& end)
{
    CheckInnerPoint(start, inner, end);
    const double cosine = Dot(start.GetNormalized(), end.GetNormalized());
    // With start and end opposite each other, both ways round are half a turn, so the inner point
    // doesn't matter.
    if (std::abs(cosine + 1) <= Tolerance)
        return pi;

    const Vector first = Cross(start, inner);
    const Vector second = Cross(inner, end);
    // Taken from sine and cosine together, the angle is in [0, pi], needs no unit vectors and
    // stays precise near both ends, where an arc cosine would not.
    const double toInner = std::atan2(first.GetLength(), Dot(start, inner));
    // With the start at 0, the inner point at 200 and the end at 300 degrees, the shorter ways are
    // 160 and 100 in opposite senses, so the sweep is 360 - 60 = 300.
    const double toEnd = std::atan2(second.GetLength(), Dot(inner, end));
    // Where the shorter ways to the inner point and on from there turn back, the arc takes the longer ones.
    const double sweep = Dot(first, second) >= 0 ? toInner + toEnd : 2 * pi - std::abs(toInner - toEnd);
    // Start and end in the same direction mean either a tiny arc or a full circle, and only the
    // sweep tells them apart. A full circle is set to exactly 2 pi.
    const bool isClosed = std::abs(cosine - 1) <= Tolerance && sweep > pi;
    return isClosed ? 2 * pi : sweep;
}

double GetArcSweepAngle2d(const Vector& start, const Vector& inner, const Vector& end)
{
    return GetArcSweepAngle({start.x, start.y, 0}, {inner.x, inner.y, 0}, {end.x, end.y, 0});
}

Vector GetOrthogonalOnBase(const Vector& base, const Vector& direction)
{
    const Vector unit = base.GetNormalized();
    // Takes away the part along the base: for a base of (2, 0, 0) the direction (3, 4, 0) leaves
    // (0, 4, 0), and so (0, 1, 0).
    const Vector orthogonal = (direction - Dot(direction, unit) * unit).GetNormalized();
    if (orthogonal.GetLength() == 0)
        Fail(u"Can not build orthogonal vector on base, base and direction are colinear");
    return orthogonal;
}

vxTijCoordSystem3d<double> MakeArcCoordSystem(const Vector& start, const Vector& normal, const Vector& centre)
{
    // The second axis is the normal crossed with the start, so positive angles run
    // counter-clockwise about the normal. A normal parallel to the start leaves no such axis and
    // throws.
    return {centre, start.GetNormalized(), GetOrthogonalOnBase(start, Cross(normal, start))};
}

} // namespace geoDef
