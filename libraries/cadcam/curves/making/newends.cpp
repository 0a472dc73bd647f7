/*
 * Gives curves new start and end points. ReconstructGeometry leads a new arc through the old
 * middle or falls back to a line; MoveEnds needs this for arcs only when the shift exceeds
 * Rounding. MoveEnd and MoveStart instead keep the sweep and move the centre, and give an empty
 * result when CanMoveEnd finds the change too large.
 */
#include <cadcam/curves/making/newends.h>

#include <cadcam/curves/copygeometry.h>
#include <cadcam/curves/making/arcs.h>
#include <cadcam/curves/measuring/vxGeometryEvaluator.h>
#include <cadcam/values/tolerances.h>
#include <cadcam/values/vectors.h>

#include <algorithm>
#include <cmath>
#include <numbers>

namespace cadcam
{
namespace
{

using Arc = vx2dArc<double>;
using Curve = misc::vxAutoPointer<vx2dGeometry<double>>;
using Point = vxTPoint2d<double>;

/// Through the point, with the arc's middle opposite to it.
vx2dArc<double> MakeCircle(const vx2dArc<double>& arc, const Point& point, const Point& middle)
{
    // An arc with almost no sweep has its middle at its ends, so halfway between them would be no
    // centre; the old one is kept, with sweep 0.
    const bool hasLength = std::abs(arc.GetSweepAngle()) > Rounding;
    const Point centre = hasLength ? 0.5 * (middle + point) : arc.GetCenter();
    const double sweep = !hasLength ? 0 : arc.IsClockwise() ? -360 : 360;
    const Point radius = point - centre;
    return {centre, GetLength(radius), GetAngleDeg(radius), sweep, point, point};
}

/// Whether the arc still bends with other ends. They may have flattened it, or passed the middle of a short one: then
/// only a huge arc would lead through all three points.
bool Bends(const vx2dArc<double>& arc, const Point& start, const Point& middle, const Point& end)
{
    if (std::abs(arc.GetSweepAngle()) > 180)
        return true;
    const Point way = end - start;
    const bool isBetween = Dot(middle - start, way) > 0 && Dot(end - middle, way) > 0;
    const double chord = GetLength(way);
    const double height = std::abs(Cross(middle - start, way)) / chord;
    // A flat arc is longer than its chord by about 8 * height * height / (3 * chord), which has to
    // exceed Rounding: chord 3 and height 0.3 give 0.08. The caller deals with equal ends
    // beforehand, so the chord isn't zero.
    return isBetween && 8 * height * height > 3 * chord * Rounding; // by how much it is longer than the line
}

Curve Reconstruct(const vx2dArc<double>& arc, const Point& start, const Point& end)
{
    const Point middle = arc.GetPointAtAngle(arc.GetStartAngle() + arc.GetSweepAngle() / 2);
    if (start == end)
        return misc::MakeAutoPointer<vx2dArc<double>>(MakeCircle(arc, start, middle));

    // Where the old arc is hardly longer than its chord, there is no bend to keep, whatever the
    // new ends are.
    const double chord = GetLength(arc.GetStartPoint() - arc.GetEndPoint());
    if (std::abs(chord - arc.GetLength()) > Rounding && Bends(arc, start, middle, end))
        return misc::MakeAutoPointer<vx2dArc<double>>(CreateArcThroughThreePoints(start, middle, end));
    return misc::MakeAutoPointer<vx2dLine<double>>(start, end);
}

} // namespace

Curve ReconstructGeometry(const vx2dGeometry<double>& curve, const Point& start, const Point& end)
{
    return VisitGeometry(
        curve,
        [&](const vx2dArc<double>& arc) { return Reconstruct(arc, start, end); },
        [&](const vx2dLine<double>&) -> Curve { return misc::MakeAutoPointer<vx2dLine<double>>(start, end); });
}

Curve MoveEnds(const vx2dGeometry<double>& curve, const Point& start, const Point& end)
{
    const double shift = std::max(GetLength(start - curve.GetStartPoint()), GetLength(end - curve.GetEndPoint()));
    if (shift == 0)
        return CopyGeometry(curve);
    if (shift > Rounding)
        return ReconstructGeometry(curve, start, end);
    return VisitGeometry(
        curve,
        [&](const Arc& arc) -> Curve
        {
            // Centre, radius and angles stay as they were, so a shift within Rounding doesn't
            // reshape the arc.
            return misc::MakeAutoPointer<Arc>(
                arc.GetCenter(), arc.GetRadius(), arc.GetStartAngle(), arc.GetSweepAngle(), start, end);
        },
        [&](const vx2dGeometry<double>& other) { return ReconstructGeometry(other, start, end); });
}

Curve MoveClosingEnds(const vx2dGeometry<double>& curve, const Point& start, const Point& end)
{
    const auto move = [&](const vx2dArc<double>& arc) -> Curve
    {
        // CreateCurveThroughThreePoints would make a counterclockwise circle from angle 0; this
        // way keeps the direction and starts at the given point.
        if (start == end)
            return ReconstructGeometry(arc, start, end);
        // Never null: ends that move so little can't pass the middle by more than is tolerated.
        return CreateCurveThroughThreePoints(start, vxGeometryEvaluator::GetPointFromParameter(arc, 0.5), end);
    };
    return VisitGeometry(
        curve, move, [&](const vx2dLine<double>& line) { return ReconstructGeometry(line, start, end); });
}

std::optional<Arc> MoveEnd(const Arc& arc, const Point& end, double tolerance)
{
    const Point start = arc.GetStartPoint();
    if (end == start || !CanMoveEnd(arc, GetLength(end - arc.GetEndPoint()), tolerance))
        return std::nullopt;

    const Point half = 0.5 * (end - start);
    // This takes half the sweep in radians. The centre lies beside the middle of the chord, by
    // half the chord times the cotangent: from (0, 0) to (2, 0), sweep 90 gives (1, 1) and sweep
    // -90 gives (1, -1).
    const double cotangent = 1 / std::tan(arc.GetSweepAngle() * std::numbers::pi / 360);
    const Point centre = start + half + cotangent * Point{-half.y, half.x};
    return Arc(centre, start, end, arc.IsClockwise());
}

std::optional<Arc> MoveStart(Arc arc, const Point& start, double tolerance)
{
    // Turned round, the arc has its start at the end, where MoveEnd can move it; the result must
    // be turned back.
    arc.Reverse();
    std::optional<Arc> moved = MoveEnd(arc, start, tolerance);
    if (moved)
        moved->Reverse();
    return moved;
}

bool CanMoveEnd(const vx2dArc<double>& arc, double distance, double tolerance) noexcept
{
    constexpr double LargestChange = 10; // tolerances

    // The whole arc turns and grows with the line between its ends.
    const double chord = GetLength(arc.GetEndPoint() - arc.GetStartPoint());
    const bool comesBack = std::abs(arc.GetSweepAngle()) > 180;
    if (comesBack && distance > chord / 4) // that line would turn too far
        return false;
    // Up to 180 degrees the chord cancels out, and the end may move by 10 tolerances. Beyond that,
    // the far side moves more than the end: radius 5, chord 2 and tolerance 0.01 allow 0.02
    // instead of 0.1.
    const double reach = comesBack ? 2 * arc.GetRadius() : chord;
    return distance * reach <= LargestChange * tolerance * chord;
}

} // namespace cadcam
