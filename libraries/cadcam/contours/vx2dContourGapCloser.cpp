#include <cadcam/contours/vx2dContourGapCloser.h>

#include <cadcam/curves/appenddistinct.h>
#include <cadcam/curves/making/newends.h>
#include <cadcam/curves/visitgeometry.h>

#include <misc/core/vxException.h>
#include <misc/messages/debugwarning.h>

#include <cmath>
#include <numbers>
#include <optional>
#include <utility>

namespace cadcam::vx2dContourGapCloser
{
namespace
{

using Arc = vx2dArc<double>;
using Contour = vx2dContour<double>;
using Line = vx2dLine<double>;
using Point = vxTPoint2d<double>;
using PolyLine = vx2dPolyLine<double>;

void RemoveEmptyContainers(Contour& contour)
{
    const auto isEmpty = [](const Contour::Element& element)
    {
        return VisitGeometry(
            *element,
            [](Contour& nested)
            {
                RemoveEmptyContainers(nested);
                return nested.GetElements().empty();
            },
            [](const PolyLine& polyLine) { return polyLine.GetPoints().empty(); },
            [](const vx2dGeometry<double>&) { return false; });
    };
    std::erase_if(contour.GetElements(), isEmpty);
}

/// Rebuilds one contour piece by piece. The last piece waits until the start of the next one is known, for its end may
/// have to move there.
class GapCloser
{
public:
    GapCloser(double tolerance, bool adjustArcs) : m_tolerance(tolerance), m_adjustArcs(adjustArcs) {}

    /// @param before, after where the neighbours end and begin, for a contour inside another one
    Contour Close(const Contour& contour, const std::optional<Point>& before = {},
                  const std::optional<Point>& after = {})
    {
        Point start = contour.GetStartPoint();
        Point end = contour.GetEndPoint();
        const bool isClosed = IsNear(start, end);
        if (before && IsNear(*before, start))
            start = *before;
        if (isClosed)
            end = start;
        else if (after && IsNear(*after, end))
            end = *after;

        m_last = start;
        m_current = start;
        m_target = end;
        for (const Contour::Element& element : contour.GetElements())
            VisitGeometry(*element, [this](const auto& known) { Add(known); });
        ConnectTo(end, isClosed);
        return std::move(m_result);
    }

private:
    void Add(const Line& line)
    {
        // Many short lines in a row may still lead away.
        if (line.GetLength() <= m_tolerance && IsNear(line.GetEndPoint(), m_current))
            return;
        ConnectTo(line.GetStartPoint(), false);
        m_current = line.GetEndPoint();
    }

    void Add(const vx2dPoint<double>& point) { ConnectTo(point.GetPoint(), false); }

    /// A line takes the place of an arc that hardly turns. It may be long.
    void Add(const Arc& arc)
    {
        if (std::abs(arc.GetSweepAngle()) <= m_tolerance || arc.GetRadius() <= m_tolerance ||
            arc.GetLength() <= m_tolerance)
            return Add(Line(arc.GetStartPoint(), arc.GetEndPoint()));

        std::optional<Arc> connected = arc;
        if (!ConnectTo(arc.GetStartPoint(), !m_adjustArcs))
            connected = MoveStart(arc, m_current, m_tolerance);
        if (!connected)
        {
            LeadTo(arc.GetStartPoint());
            connected = arc;
        }
        m_arc = connected;
        m_current = connected->GetEndPoint();
    }

    void Add(const PolyLine& polyLine)
    {
        const std::vector<Point>& points = polyLine.GetPoints();
        ConnectTo(points.front(), false);

        std::vector<Point> kept = {m_current};
        for (std::size_t index = 1; index < points.size(); ++index)
        {
            const bool leadsToTarget = index + 1 == points.size() && IsNear(points[index], m_target);
            const Point& point = leadsToTarget ? m_target : points[index];
            if (!IsNear(kept.back(), point))
                AppendDistinct(kept, point);
        }
        m_last = kept.back();
        m_current = kept.back();
        m_result.PushBack(PolyLine(std::move(kept)));
    }

    void Add(const Contour& contour)
    {
        const Contour closed = GapCloser(m_tolerance, false).Close(contour, m_current, m_target);
        if (closed.GetElements().empty())
            return;
        ConnectTo(closed.GetStartPoint(), true);
        m_result.PushBack(closed);
        m_last = closed.GetEndPoint();
        m_current = m_last;
    }

    [[nodiscard]] bool IsNear(const Point& a, const Point& b) const
    {
        return GetSquaredLength(b - a) <= m_tolerance * m_tolerance;
    }

    /// Completes the piece that waits and lets the next one begin at the point.
    /// @param force whether a short line may bridge a gap within the tolerance
    /// @return false when the next piece has to begin at the current point instead
    bool ConnectTo(const Point& point, bool force)
    {
        if (m_current == point || !IsNear(m_current, point))
        {
            LeadTo(point);
            return true;
        }
        if (m_arc && m_adjustArcs)
        {
            if (const std::optional<Arc> moved = MoveEnd(*m_arc, point, m_tolerance))
            {
                m_arc = moved;
                m_current = point;
            }
            LeadTo(point);
            return true;
        }
        if (m_arc)
            Emit();
        if (m_current == m_last && !force)
            return false;
        m_current = point;
        Emit();
        return true;
    }

    /// With a line from the end of the piece that waits, unless that is there already.
    void LeadTo(const Point& point)
    {
        Emit();
        m_current = point;
        Emit();
    }

    void Emit()
    {
        if (m_arc)
            m_result.PushBack(*m_arc);
        else if (m_last != m_current)
            m_result.PushBack(Line(m_last, m_current));
        m_arc.reset();
        m_last = m_current;
    }

    double m_tolerance;
    bool m_adjustArcs;
    Contour m_result;
    Point m_last;             ///< where the result ends
    Point m_current;          ///< where the piece that waits ends
    std::optional<Arc> m_arc; ///< the piece that waits, unless it is a line
    Point m_target;           ///< where the contour has to end
};

} // namespace

Contour CloseGaps(const Contour& contour, double tolerance, bool adjustArcs)
{
    if (contour.GetElements().empty())
        return {};

    Contour cleaned = contour;
    RemoveEmptyContainers(cleaned);
    Contour closed;
    if (!cleaned.GetElements().empty())
        closed = GapCloser(tolerance, adjustArcs).Close(cleaned);

    if (closed.GetElements().empty())
        misc::WriteDebugWarning(u"cadcam::vx2dContourGapCloser::CloseGaps",
                                u"contour degenerated to zero: all segments were smaller than specified tolerance, "
                                u"returning empty contour");
    else if (!closed.IsValid(0))
        throw misc::vxException(0, u"Contounr gap closing failed!");
    return closed;
}

} // namespace cadcam::vx2dContourGapCloser
