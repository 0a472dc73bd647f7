/*
 * Reduces the moved edges and corner arcs to the parts that form the new boundary. RemoveOverlaps
 * drops the stretches that two pieces share, and TrimPieces cuts pieces where they meet and tests
 * one probe point in each part against the old boundary. Both hold a place on a curve as a
 * MeetingPoint, a parameter from 0 to 1 together with its point. Both hand such pairs to
 * CopyPieceRange, so that parts cut at the same meeting point still join exactly.
 */
#include <cadcam/offset/trimpieces.h>

#include <cadcam/contours/meetingpoints.h>
#include <cadcam/curves/copygeometry.h>
#include <cadcam/curves/making/newends.h>
#include <cadcam/curves/measuring/vxGeometryEvaluator.h>
#include <cadcam/offset/istooclose.h>
#include <cadcam/offset/vx2dOverlapSegmentsFinder.h>

#include <misc/numbers/angles.h>

#include <algorithm>
#include <cmath>
#include <tuple>

namespace cadcam
{
namespace
{

using Arc = vx2dArc<double>;
using CurvePointer = boost::shared_ptr<vx2dGeometry<double>>;
using Line = vx2dLine<double>;
using vxGeometryEvaluator::GetPointFromParameter;

std::vector<CurvePointer> GetCurves(const std::vector<OffsetPiece>& pieces)
{
    std::vector<CurvePointer> curves;
    curves.reserve(pieces.size());
    for (const OffsetPiece& piece : pieces)
        curves.push_back(piece.geometry);
    return curves;
}

MeetingPoint GetMeetingPoint(const vx2dGeometry<double>& curve, double parameter)
{
    return {parameter, GetPointFromParameter(curve, parameter)};
}

/// The part of the curve between two of its points, which become its ends bit for bit. An arc keeps its centre, which
/// GetSubGeometry would find anew.
CurvePointer CopyPieceRange(const vx2dGeometry<double>& curve, const MeetingPoint& from, const MeetingPoint& to)
{
    return VisitGeometry(
        curve,
        [&](const Line&) -> CurvePointer { return std::make_unique<Line>(from.point, to.point); },
        [&](const Arc& arc) -> CurvePointer
        {
            // The angle grows evenly with the parameter. For an arc that starts at 7/8 of a turn
            // and sweeps half a turn, the part from 0.5 to 1 starts at 9/8, which comes down to
            // 1/8, and sweeps a quarter.
            double startAngle = arc.GetStartAngle() + from.parameter * arc.GetSweepAngle();
            misc::NormalizeAngle360(startAngle);
            const double sweep = (to.parameter - from.parameter) * arc.GetSweepAngle();
            const Arc part(arc.GetCenter(), arc.GetRadius(), startAngle, sweep);
            // Ends worked out from angles differ from the wanted points in their last digits, so
            // they are set explicitly.
            return CopyGeometry<boost::shared_ptr>(*MoveEnds(part, from.point, to.point));
        });
}

/// From the start to the end of the curve, each point once.
std::vector<MeetingPoint> GetCuts(const vx2dGeometry<double>& curve, std::vector<MeetingPoint> meetings)
{
    // Ties in the parameter are settled by y and x, so the cuts don't depend on the order in which
    // the meetings were found.
    std::ranges::sort(meetings,
                      {},
                      [](const MeetingPoint& meeting)
                      { return std::tuple(meeting.parameter, meeting.point.y, meeting.point.x); });
    std::vector<MeetingPoint> cuts = {{0, curve.GetStartPoint()}};
    const MeetingPoint end{1, curve.GetEndPoint()};
    // A meeting counts only if it lies beyond the last cut and before the end, by parameter and by
    // point. Meetings at 0, 0.3, 0.3 and 1 leave the cuts 0, 0.3 and 1. Without meetings the whole
    // curve is one range.
    for (const MeetingPoint& meeting : meetings)
        if (meeting.parameter > cuts.back().parameter && meeting.parameter < 1 && meeting.point != cuts.back().point &&
            meeting.point != end.point)
            cuts.push_back(meeting);
    cuts.push_back(end);
    return cuts;
}

} // namespace

std::vector<OffsetPiece> RemoveOverlaps(const std::vector<OffsetPiece>& pieces, const OffsetTolerances& tolerances)
{
    auto intervals = vx2dOverlapSegmentsFinder::GetNonOverlappingIntervals(GetCurves(pieces), tolerances.overlap);
    // The finder returns no lists at all for fewer than two curves, and intervals[i] would then
    // not exist.
    if (intervals.empty())
        return pieces;

    std::vector<OffsetPiece> left;
    left.reserve(pieces.size());
    for (std::size_t i = 0; i < pieces.size(); ++i)
    {
        // Nothing is left of this piece; front and back below also need at least one interval.
        if (intervals[i].empty())
            continue;
        const vx2dGeometry<double>& curve = *pieces[i].geometry;
        // The vertex tolerance as a parameter: 0.01 on a curve of length 2 gives 0.005, so an
        // interval from 0.004 is taken back to 0. Exact 0 and 1 tell the test further down that
        // the piece is whole.
        const double shortest = tolerances.vertex / curve.GetLength();
        if (intervals[i].front().start <= shortest)
            intervals[i].front().start = 0;
        if (intervals[i].back().end >= 1 - shortest)
            intervals[i].back().end = 1;
        for (const auto& [start, end] : intervals[i])
        {
            const MeetingPoint from = GetMeetingPoint(curve, start);
            const MeetingPoint to = GetMeetingPoint(curve, end);
            if (from.point == to.point)
                continue;
            // The copy keeps whatever else the piece carries, which IsTooClose gets later. Only
            // the geometry of a shortened piece is replaced; a whole one goes on sharing its curve
            // with the input.
            left.push_back(pieces[i]);
            if (start != 0 || end != 1)
                left.back().geometry = CopyPieceRange(curve, from, to);
        }
    }
    return left;
}

std::vector<CurvePointer> TrimPieces(const std::vector<OffsetPiece>& pieces, const vx2dContourOffsetGraph& graph,
                                     double distance, const OffsetTolerances& tolerances)
{
    // Not quite the middle: that is where the old boundary just touches the distance in drawings that are symmetric.
    constexpr double Probe = 0.47;

    const std::vector<std::vector<MeetingPoint>> meetings = FindMeetingPoints(GetCurves(pieces), tolerances.vertex);
    std::vector<CurvePointer> kept;
    for (std::size_t i = 0; i < pieces.size(); ++i)
    {
        const vx2dGeometry<double>& curve = *pieces[i].geometry;
        const std::vector<MeetingPoint> cuts = GetCuts(curve, meetings[i]);
        for (std::size_t next = 1; next < cuts.size(); ++next)
        {
            const MeetingPoint& from = cuts[next - 1];
            const MeetingPoint& to = cuts[next];
            // No other piece meets this part between its cuts, so one point speaks for all of it.
            // Between 0.2 and 0.6 the probe sits at 0.2 + 0.47 * 0.4 = 0.388.
            const auto probe = GetPointFromParameter(curve, std::lerp(from.parameter, to.parameter, Probe));
            if (!IsTooClose(graph, probe, pieces[i], distance, tolerances.distance))
                kept.push_back(CopyPieceRange(curve, from, to));
        }
    }
    return kept;
}

} // namespace cadcam
