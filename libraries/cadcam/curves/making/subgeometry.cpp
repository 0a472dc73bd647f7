/*
 * Takes a piece out of a line or an arc, given by parameters that run from 0 at its start to 1 at
 * its end. Two points are first turned into parameters and then go the same way. A line only needs
 * its two new ends; for an arc the special cases are tried in order, before three points on it
 * define the piece.
 */
#include <cadcam/curves/making/subgeometry.h>

#include <cadcam/curves/copygeometry.h>
#include <cadcam/curves/making/arcs.h>
#include <cadcam/curves/measuring/vxGeometryEvaluator.h>
#include <cadcam/values/tolerances.h>

#include <misc/numbers/angles.h>

#include <algorithm>
#include <cmath>

namespace intersect
{
namespace
{

using cadcam::Rounding;
using cadcam::vx2dArc;
using cadcam::vx2dLine;
using cadcam::vxGeometryEvaluator::GetPointFromParameter;
using Curve = misc::vxAutoPointer<cadcam::vx2dGeometry<double>>;
using Point = cadcam::vxTPoint2d<double>;

Curve GetPiece(const vx2dLine<double>& line, double from, double to)
{
    return misc::MakeAutoPointer<vx2dLine<double>>(GetPointFromParameter(line, from), GetPointFromParameter(line, to));
}

/// Three points don't tell the centre when two of them are nearly the same, so this one takes it from the whole arc.
Curve GetNearlyClosedPiece(const vx2dArc<double>& arc, double from, double sweep, const Point& start, const Point& end)
{
    double startAngle = arc.GetStartAngle() + arc.GetSweepAngle() * from;
    misc::NormalizeAngle360(startAngle);
    // Parameters outside 0 to 1 can ask for more than one turn, so the sweep is limited to a full
    // circle.
    return misc::MakeAutoPointer<vx2dArc<double>>(
        arc.GetCenter(), arc.GetRadius(), startAngle, std::clamp(sweep, -360.0, 360.0), start, end);
}

Curve GetPiece(const vx2dArc<double>& arc, double from, double to)
{
    if (std::min(from, to) == 0 && std::max(from, to) == 1) // of a full circle the ends alone would leave nothing
    {
        Curve whole = cadcam::CopyGeometry(arc);
        if (from > to)
            whole->Reverse();
        return whole;
    }

    const Point start = GetPointFromParameter(arc, from);
    const Point end = GetPointFromParameter(arc, to);
    // The start point may come with the parameter of a full turn. On an arc of 90 degrees that is
    // 4; up to 0.5 the sweep would be -315 degrees instead of 45.
    if (from > 1 && GetLength(start - arc.GetStartPoint()) <= Rounding)
        from = 0; // once round

    const double sweep = arc.GetSweepAngle() * (to - from);
    // With radius 100, this is for ends less than 0.1 apart after more than half a turn.
    if (std::abs(sweep) > 180 && GetLength(end - start) < 1e-3 * arc.GetRadius())
        return GetNearlyClosedPiece(arc, from, sweep, start, end);

    const Point middle = arc.GetPointAtAngle(arc.GetStartAngle() + arc.GetSweepAngle() * (from + to) * 0.5);
    // The product is twice the area of the triangle; without any area, no circle goes through the
    // points.
    if (std::abs(Cross(middle - start, middle - end)) <= Rounding)
        return misc::MakeAutoPointer<vx2dLine<double>>(start, end);
    return misc::MakeAutoPointer<vx2dArc<double>>(cadcam::CreateArcThroughThreePoints(start, middle, end));
}

} // namespace

Curve GetSubGeometry(const cadcam::vx2dGeometry<double>& curve, double from, double to)
{
    return cadcam::VisitGeometry(
        curve,
        [&](const vx2dLine<double>& line) { return GetPiece(line, from, to); },
        [&](const vx2dArc<double>& arc) { return GetPiece(arc, from, to); });
}

Curve GetSubGeometry(const cadcam::vx2dGeometry<double>& curve, const Point& from, const Point& to)
{
    const double start = cadcam::vxGeometryEvaluator::GetParameterFromPoint(curve, from);
    return GetSubGeometry(curve, start, cadcam::vxGeometryEvaluator::GetParameterFromPoint(curve, to));
}

} // namespace intersect
