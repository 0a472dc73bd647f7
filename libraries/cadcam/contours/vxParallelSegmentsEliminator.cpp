/*
 * Thins out lines greedily: from each kept point a line reaches as far ahead as the points it
 * skips allow, and the next search starts where it ends. A contour is flattened first and fed
 * element by element to a collector, which holds either a run of arcs or a run of line points.
 * When the kind changes, the run goes through the arc merger or the polyline routine and is
 * appended to the finished elements, so the order of the contour is kept. Each run ends at the
 * exact end of its last element, which lets the next one join bit for bit.
 */
#include <cadcam/contours/vxParallelSegmentsEliminator.h>

#include <cadcam/contours/SkippedPoints.h>
#include <cadcam/curves/appenddistinct.h>
#include <cadcam/curves/kindofcurve.h>
#include <cadcam/curves/making/flattening.h>
#include <cadcam/curves/making/polylinepoints.h>
#include <cadcam/curves/measuring/vxGeometryEvaluator.h>
#include <cadcam/curves/measuring/vxMinSquaredDistance.h>
#include <cadcam/errors/raising.h>

#include <algorithm>
#include <iterator>
#include <utility>

namespace cadcam::vxParallelSegmentsEliminator
{
namespace
{

using Arc = vx2dArc<double>;
using Contour = vx2dContour<double>;
using Point = vxTPoint2d<double>;
using PolyLine = vx2dPolyLine<double>;

// Compares squares, which spares the root. A distance equal to the tolerance still counts as near.
bool IsNearLine(const Point& point, const Point& start, const Point& end, double tolerance)
{
    return vxMinSquaredDistance::Calculate(point, start, end).squaredDistance <= tolerance * tolerance;
}

using ProgressReport = std::function<void(double)>;

/// The last point that a line from this one can lead to.
std::size_t FindNextKeptPoint(const std::vector<Point>& points, std::size_t from, double tolerance,
                              const ProgressReport& reportProgress)
{
    SkippedPoints skipped;
    // The neighbour of a point can be reached without skipping anything, so the test starts two
    // ahead. From point 0 the first candidate is point 2, with point 1 skipped.
    for (std::size_t next = from + 2; next < points.size(); ++next)
    {
        if (reportProgress)
            reportProgress(static_cast<double>(next) / static_cast<double>(points.size()));
        skipped.Add(points[next - 1]);
        // The first failure ends the search, even if a later point could be reached again. The
        // result is at least from + 1, so callers always move on.
        if (!skipped.AreNear(points[from], points[next], tolerance))
            return next - 1;
    }
    return points.size() - 1;
}

/// Whether a closed polyline goes straight on where it ends. The angle alone would let long lines move away.
bool HasStraightJoint(const std::vector<Point>& points, double tolerance)
{
    const Point& joint = points.front();
    if (points.size() < 3 || points.back() != joint)
        return false;
    const Point& before = points.end()[-2];
    const Point& after = points[1];
    const double cosine = Dot(after - joint, joint - before); // times both lengths, as the sine
    const double sine = Cross(after - joint, joint - before);
    // Both products carry the same two lengths, which cancel, so this compares the squared tangent
    // with the tolerance: 0.01 allows a slope of 0.1. The cosine must be positive to rule out a
    // path that turns back, as in A, B, A.
    return cosine > 0 && sine * sine <= cosine * cosine * tolerance && IsNearLine(joint, before, after, tolerance);
}

// An arc is farthest from its chord at its middle, so one point is enough to judge it.
bool IsFlat(const Arc& arc, double tolerance)
{
    const Point middle = vxGeometryEvaluator::GetPointFromParameter(arc, 0.5);
    return arc.GetLength() <= tolerance || IsNearLine(middle, arc.GetStartPoint(), arc.GetEndPoint(), tolerance);
}

/// Takes the elements of a contour one by one, and gathers neighbours of the same kind until another one comes.
class ContourEliminator
{
public:
    explicit ContourEliminator(double tolerance) noexcept : m_tolerance(tolerance) {}

    void Add(const Contour::Element& curve)
    {
        const Arc* const arc = vxGeometryUtils::AsArc(*curve);
        if (arc == nullptr || IsTakenForLine(*arc))
        {
            FinishArcs();
            // Only the first line of a run brings its start. The later ones start where the one
            // before ended, which Eliminate has checked.
            if (m_points.empty())
                m_points.push_back(curve->GetStartPoint());
            AppendDistinct(m_points, curve->GetEndPoint());
            // Kept apart because AppendDistinct may drop an end that falls in the place of the
            // last point.
            m_end = curve->GetEndPoint();
            return;
        }
        FinishLines(ClosingJoint::Kept);
        m_arcs.push_back(curve);
    }

    [[nodiscard]] Contour Finish(ClosingJoint closingJoint)
    {
        FinishArcs();
        // FinishArcs must run first. If anything is finished by now, the contour began before
        // these lines, and their first point isn't the closing joint.
        FinishLines(m_finished.empty() ? closingJoint : ClosingJoint::Kept);
        return Contour(std::move(m_finished));
    }

private:
    // A flat arc stays an arc if it merges with the last one gathered, so it doesn't break up a
    // run on one circle. While lines are being gathered there are no arcs, and it joins the lines.
    // An arc that ends where it began would vanish as a line.
    [[nodiscard]] bool IsTakenForLine(const Arc& arc) const
    {
        if (!IsFlat(arc, m_tolerance) || IsSamePlace(arc.GetStartPoint(), arc.GetEndPoint()))
            return false;
        return m_arcs.empty() ||
               !vx2dArcMerger::MergeTwoArcs(*vxGeometryUtils::AsArc(*m_arcs.back()), arc, m_tolerance);
    }

    void FinishArcs()
    {
        std::ranges::move(vx2dArcMerger::MergeArcs(std::exchange(m_arcs, {}), m_tolerance),
                          std::back_inserter(m_finished));
    }

    void FinishLines(ClosingJoint closingJoint)
    {
        if (m_points.empty())
            return;
        // All ends fell in the place of the start. If the last one still differs in its bits, a
        // tiny line has to bridge the gap.
        if (m_points.size() == 1 && m_points.back() != m_end)
            m_points.push_back(m_end);
        m_points.back() = m_end; // what follows begins there, not just in the same place
        const PolyLine lines = EliminateInPolyline(PolyLine(std::exchange(m_points, {})), m_tolerance, closingJoint);
        for (const auto& line : lines.GetLines())
            m_finished.push_back(misc::MakeAutoPointer<vx2dLine<double>>(line));
    }

    double m_tolerance;
    std::vector<Contour::Element> m_finished;
    std::vector<Contour::Element> m_arcs; ///< there are either arcs or points
    std::vector<Point> m_points;
    Point m_end; ///< of the lines
};

} // namespace

PolyLine EliminateInPolyline(const PolyLine& polyLine, double tolerance, ClosingJoint closingJoint,
                             const ProgressReport& reportProgress)
{
    const std::vector<Point>& points = polyLine.GetPoints();
    if (points.size() < 3)
        return polyLine;

    std::vector<Point> kept = {points.front()};
    for (std::size_t next = 0; next + 1 < points.size();)
    {
        next = FindNextKeptPoint(points, next, tolerance, reportProgress);
        AppendDistinct(kept, points[next]);
    }
    // A closed polyline that skips all the way back to its start would vanish, so it is returned
    // unchanged.
    if (kept.size() == 1)
        return points.front() == points.back() ? polyLine : PolyLine({points.front(), points.back()});
    // The last point may have been dropped as a repetition of the one before, and the end must
    // stay exact.
    kept.back() = points.back();

    if (closingJoint == ClosingJoint::Dissolved && HasStraightJoint(kept, tolerance))
    {
        PolyLine turned = polyLine; // all over from the next corner, for the line across the joint skips more points
        SetBegin(turned, FindNextKeptPoint(points, 0, tolerance, {}));
        // Kept stops this from turning the polyline a second time. Progress isn't passed on, as it
        // would start over.
        return EliminateInPolyline(turned, tolerance, ClosingJoint::Kept);
    }
    return PolyLine(std::move(kept));
}

Contour Eliminate(const Contour& contour, double tolerance, ClosingJoint closingJoint)
{
    if (contour.GetElements().empty())
        return contour;
    if (!contour.IsValid(0))
        ThrowAt(u"cadcam::vxParallelSegmentsEliminator::Eliminate", u"Can't eliminate non continuous contour.");

    ContourEliminator eliminator(tolerance);
    for (const auto& curve : vx2dContourUtils::FlattenContour(contour).GetElements())
        eliminator.Add(curve);
    Contour result = eliminator.Finish(closingJoint);
    // Lines without any extent can leave nothing, and then the contour is returned as it was.
    return result.GetElements().empty() ? contour : result;
}

} // namespace cadcam::vxParallelSegmentsEliminator
