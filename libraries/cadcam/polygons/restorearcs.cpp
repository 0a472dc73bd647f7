#include <cadcam/polygons/restorearcs.h>

#include <cadcam/curves/appenddistinct.h>
#include <cadcam/curves/kindofcurve.h>
#include <cadcam/curves/making/newends.h>
#include <cadcam/curves/measuring/vxGeometryEvaluator.h>
#include <cadcam/errors/raising.h>
#include <cadcam/values/BoxTree.h>
#include <cadcam/values/tolerances.h>

#include <algorithm>
#include <cmath>
#include <optional>

namespace cadcam
{
namespace
{

using Arc = vx2dArc<double>;
using Contour = vx2dContour<double>;
using Curve = Contour::Element;
using Line = vx2dLine<double>;
using Point = vxTPoint2d<double>;

/// The arcs that lines may have been made from, in the order of their contours.
class SourceArcs
{
public:
    explicit SourceArcs(const std::vector<Contour>& contours)
    {
        std::vector<BoxTree::Box> boxes;
        for (const Contour& contour : contours)
            for (const Curve& curve : contour.GetElements())
                VisitGeometry(*curve, [&](const Arc& arc) { Add(arc, boxes); }, [](const vx2dGeometry<double>&) {});
        m_tree = BoxTree(boxes);
    }

    /// The first one that passes the point and doesn't end there; null when there is none.
    [[nodiscard]] const Arc* FindArcThroughPoint(const Point& point) const
    {
        BoxTree::Box nearby{point, point};
        const double reach = 1e-11 * std::max({1.0, std::abs(point.x), std::abs(point.y)}); // boxes are rounded, too
        nearby.Inflate({reach, reach});
        for (const std::size_t index : m_tree.Find(nearby))
        {
            const Arc& arc = *m_arcs[index];
            if (arc.GetEndPoint() != point && vxGeometryEvaluator::IsPointOnGeometry(arc, point, Rounding))
                return &arc;
        }
        return nullptr;
    }

private:
    void Add(const Arc& arc, std::vector<BoxTree::Box>& boxes)
    {
        if (IsZeroLength(arc))
            return;
        m_arcs.push_back(&arc);
        boxes.push_back(arc.GetBoundingBox());
    }

    std::vector<const Arc*> m_arcs;
    BoxTree m_tree;
};

/// Lines, one after the other, whose points lie on one arc.
class Run
{
public:
    Run(const Arc& arc, const Point& start, double tolerance)
        : m_arc(&arc), m_tolerance(tolerance), m_start(start), m_end(start), m_from(GetParameter(start)), m_to(m_from)
    {
    }

    /// Goes on to the point when the line to it follows the arc, in the direction of the lines before.
    bool Continue(const Point& point)
    {
        // Never past the start of the arc, where the parameters of a circle begin anew.
        if (point == m_arc->GetStartPoint() || !vxGeometryEvaluator::IsPointOnGeometry(*m_arc, point, Rounding))
            return false;
        const double parameter = GetParameter(point);
        const bool turnsBack = m_lineCount > 0 && (parameter > m_to) != (m_to > m_from);
        if (turnsBack || parameter == m_to || !IsNearArc(m_to, parameter, 0.5 * (m_end + point)))
            return false;
        m_end = point;
        m_to = parameter;
        ++m_lineCount;
        return true;
    }

    /// The piece of the arc; a line where that hardly bends.
    /// @param goesOn whether the contour has more lines after these. Then a single one stays unless it is very close
    [[nodiscard]] Curve GetPiece(bool goesOn) const
    {
        const Point middle = GetPointBetween(m_from, m_to);
        const Point middleOfLine = 0.5 * (m_start + m_end);
        const bool isOneLine = goesOn && m_lineCount == 1 && !IsWithin(middle, middleOfLine, 1e-6);
        if (isOneLine || IsSamePlace(middle, middleOfLine))
            return misc::MakeAutoPointer<Line>(m_start, m_end);
        const bool isBackwards = m_to < m_from;
        return misc::MakeAutoPointer<Arc>(m_arc->GetCenter(), m_start, m_end, m_arc->IsClockwise() != isBackwards);
    }

private:
    [[nodiscard]] static bool IsWithin(const Point& a, const Point& b, double distance)
    {
        return GetSquaredLength(a - b) <= distance * distance;
    }
    [[nodiscard]] double GetParameter(const Point& point) const
    {
        return vxGeometryEvaluator::GetParameterFromPoint(*m_arc, point);
    }
    [[nodiscard]] Point GetPointBetween(double from, double to) const
    {
        return vxGeometryEvaluator::GetPointFromParameter(*m_arc, 0.5 * (from + to));
    }

    /// Two points of an arc can also be joined by a line that has nothing to do with it: the edge of another shape.
    [[nodiscard]] bool IsNearArc(double from, double to, const Point& middleOfLine) const
    {
        const double rounding = RelativeRounding * std::max(1.0, GetScale(*m_arc));
        return IsWithin(GetPointBetween(from, to), middleOfLine, m_tolerance * (1 + 1e-6) + rounding);
    }

    const Arc* m_arc;
    double m_tolerance;
    Point m_start;
    Point m_end;
    double m_from; ///< the parameters of both points on the arc
    double m_to;
    int m_lineCount = 0;
};

/// Lets the curve begin where the contour ends, and end where the contour begins when it nearly does.
void AppendConnected(const vx2dGeometry<double>& curve, Contour& contour)
{
    if (contour.GetElements().empty())
        return contour.PushBack(curve);
    if (!vxGeometryUtils::IsLine(curve) && !vxGeometryUtils::IsArc(curve))
        ThrowNotImplemented();

    const Point start = contour.GetEndPoint();
    const bool closes = IsSamePlace(curve.GetEndPoint(), contour.GetStartPoint());
    const Point end = closes ? contour.GetStartPoint() : curve.GetEndPoint();
    if (start == curve.GetStartPoint() && end == curve.GetEndPoint())
        contour.PushBack(curve);
    else
        contour.PushBack(ReconstructGeometry(curve, start, end));
}

std::optional<Run> BeginRun(const vx2dGeometry<double>& curve, const SourceArcs& arcs, double tolerance)
{
    if (!vxGeometryUtils::IsLine(curve))
        return std::nullopt;
    const Arc* const arc = arcs.FindArcThroughPoint(curve.GetStartPoint());
    if (arc == nullptr)
        return std::nullopt;
    Run run(*arc, curve.GetStartPoint(), tolerance);
    return run.Continue(curve.GetEndPoint()) ? std::optional(run) : std::nullopt;
}

Contour RestoreArcsInContour(const Contour& contour, const SourceArcs& arcs, double tolerance)
{
    Contour restored;
    std::optional<Run> run;
    for (const Curve& curve : contour.GetElements())
    {
        if (run && vxGeometryUtils::IsLine(*curve) && run->Continue(curve->GetEndPoint()))
            continue;
        if (run)
            AppendConnected(*run->GetPiece(true), restored);
        run = BeginRun(*curve, arcs, tolerance);
        if (!run)
            AppendConnected(*curve, restored);
    }
    if (run)
        AppendConnected(*run->GetPiece(false), restored);
    return restored;
}

} // namespace

std::vector<Contour> RestoreArcs(const std::vector<Contour>& contours, const std::vector<Contour>& sources,
                                 double tolerance)
{
    const SourceArcs arcs(sources);
    std::vector<Contour> restored;
    restored.reserve(contours.size());
    for (const Contour& contour : contours)
        restored.push_back(RestoreArcsInContour(contour, arcs, tolerance));
    return restored;
}

} // namespace cadcam
