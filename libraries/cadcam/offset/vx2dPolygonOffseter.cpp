/*
 * Offsets polylines to one side and cuts away what comes too close to them. The helpers handle
 * only the right side; for the left, GenerateOffset reverses the cleaned polylines first and the
 * result at the end. The raw offset, made of moved lines with arcs at the corners, may cross
 * itself and others until Trim compares it with all the polylines at once.
 */
#include <cadcam/offset/vx2dPolygonOffseter.h>

#include <cadcam/contours/vxParallelSegmentsEliminator.h>
#include <cadcam/curves/making/offsetline.h>
#include <cadcam/curves/making/polylinepoints.h>
#include <cadcam/curves/measuring/vxGeometryEvaluator.h>
#include <cadcam/curves/vx2dArc.h>
#include <cadcam/cutters/vx2dCutterUtils.h>
#include <cadcam/errors/codes.h>
#include <cadcam/values/tolerances.h>
#include <cadcam/values/vectors.h>

#include <algorithm>
#include <cmath>
#include <iterator>
#include <numbers>

namespace cadcam::vx2dPolygonOffseter
{
namespace
{

using Contour = vx2dContour<double>;
using Line = vx2dLine<double>;
using PolyLine = vx2dPolyLine<double>;
using Point = vxTPoint2d<double>;

Contour JoinLines(const std::vector<PolyLine>& polyLines)
{
    Contour lines;
    for (const PolyLine& polyLine : polyLines)
        for (const Line& line : polyLine.GetLines())
            lines.PushBack(line);
    return lines;
}

/// Without points that only rounding tells from others, or from the line between their neighbours.
std::vector<PolyLine> Clean(const std::vector<PolyLine>& polyLines)
{
    double smallestSize = 1e308;
    for (const PolyLine& polyLine : polyLines)
        smallestSize = std::min(smallestSize, GetBoundingBoxDiagonal(polyLine.GetBoundingBox()));
    // The smallest polyline sets the tolerance for all, so that it isn't thinned away beside a
    // large one: sizes of 1 and 1000 give 1e-8.
    const double tolerance = 1e-8 * smallestSize;

    std::vector<PolyLine> cleaned;
    for (const PolyLine& polyLine : polyLines)
        cleaned.push_back(vxParallelSegmentsEliminator::EliminateInPolyline(
            ThinPolyline(polyLine, tolerance), tolerance, ClosingJoint::Dissolved));
    return cleaned;
}

/// Joins the moved lines around the corner where they were joined before. When the corner turns the other way, they
/// cross instead.
void AppendCorner(const Point& corner, const Line& before, const Line& after, Contour& offset)
{
    // Positive is a turn to the left, which opens a gap between lines moved to the right.
    const double turn =
        GetSignedAngle(before.GetEndPoint() - before.GetStartPoint(), after.GetEndPoint() - after.GetStartPoint());
    // At a half turn rounding decides the sign, so a turn near minus pi needs the arc too.
    const bool turnsBack = std::abs(turn) >= std::numbers::pi - Rounding; // either way leads around the tip
    // The angle times the radius is the length of the arc. A quarter turn at distance 2 gives
    // about 3.14; a length within Rounding gets no arc.
    if ((turn > 0 || turnsBack) && std::abs(turn) * GetLength(before.GetEndPoint() - corner) > Rounding)
        offset.PushBack(vx2dArc<double>(corner, before.GetEndPoint(), after.GetStartPoint(), false));
}

void AppendRawOffset(const PolyLine& polyLine, double distance, Contour& offset)
{
    std::vector<Line> moved;
    // Minus stands for the right side, the one AppendCorner assumes.
    for (const Line& line : polyLine.GetLines())
        moved.push_back(OffsetLine(line, -distance, -distance));

    const std::vector<Point>& points = polyLine.GetPoints();
    // Line i ends at points[i + 1], which is therefore its corner with the next line. A closed
    // polyline, whose first and last points are equal, gets one more corner from its last line to
    // its first; an open one gets nothing at its ends.
    for (std::size_t i = 0; i < moved.size(); ++i)
    {
        offset.PushBack(moved[i]);
        if (i + 1 < moved.size())
            AppendCorner(points[i + 1], moved[i], moved[i + 1], offset);
        else if (points.front() == points.back())
            AppendCorner(points.front(), moved[i], moved.front(), offset);
    }
}

/// Leaves what lies no closer to the polylines than the distance.
Contour Trim(const Contour& offset, const std::vector<PolyLine>& polyLines, double distance)
{
    // A little less, or lines that overlap would cut the offsets of each other.
    const double halfWidth = std::max(0.0, distance - 1e-14 * (1 + GetScale(offset)));
    const std::vector<Contour> outlines = PolyLinesToContours(polyLines);
    // Line and vertex cutters share one half width and go into one tree, so the raw offset is
    // trimmed by both in a single pass.
    auto cutters = intersect::vx2dCutterUtils::CreateCutters(outlines, halfWidth);
    std::ranges::move(intersect::vx2dCutterUtils::CreateVertexCutters(outlines, halfWidth),
                      std::back_inserter(cutters));
    return intersect::vx2dCutterUtils::TrimContourWithCutters(
        offset, intersect::vx2dCutterUtils::CutterTree(std::move(cutters)));
}

} // namespace

Contour GenerateOffset(const std::vector<PolyLine>& polyLines, double distance, Side side, LineCrossovers crossovers)
{
    if (crossovers != LineCrossovers::Trimmed)
        throw vxcadcamException(codes::LineCrossoversKept);
    // Written as a negation so that NaN is refused as well.
    if (!(distance >= 0))
        throw vxcadcamException(codes::NegativeOffset);
    // So small a distance returns the lines as they came, before any cleaning and for either side.
    if (distance <= Rounding)
        return JoinLines(polyLines);

    std::vector<PolyLine> cleaned = Clean(polyLines);
    // The left of a line is the right of its reverse. Only the cleaned copies are turned, not the
    // input.
    if (side == Side::Left)
        for (PolyLine& polyLine : cleaned)
            polyLine.Reverse();
    Contour raw;
    for (const PolyLine& polyLine : cleaned)
        AppendRawOffset(polyLine, distance, raw);

    // The cutters must come from the same cleaned lines as the raw offset, or the two would not
    // lie exactly the distance apart.
    Contour offset = Trim(raw, cleaned, distance);
    // Undoes the reversal, so the offset runs the same way as the polylines given.
    if (side == Side::Left)
        offset.Reverse();
    return offset;
}

} // namespace cadcam::vx2dPolygonOffseter
