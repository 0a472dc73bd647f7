#include <cadcam/profiles/profilesegments.h>

#include <cadcam/curves/making/flattening.h>
#include <cadcam/curves/measuring/vxMinSquaredDistance.h>
#include <cadcam/curves/visitgeometry.h>

#include <cmath>
#include <optional>
#include <utility>

namespace cadcam::vxRevolvedProfileNormalization
{
namespace
{

using Arc = vx2dArc<double>;
using Line = vx2dLine<double>;

/// The directions in which a line from one point passes others no further away than the tolerance.
class Fan
{
public:
    explicit Fan(const Point& origin) : m_origin(origin) {}

    [[nodiscard]] bool Contains(const Point& point) const
    {
        const Point direction = point - m_origin;
        return !m_left || (Cross(direction, *m_left) >= 0 && Cross(*m_right, direction) >= 0);
    }

    void Narrow(const Point& point, double tolerance)
    {
        const Point arm = point - m_origin;
        const double sine = tolerance / GetLength(arm);
        if (!(sine < 1))
            return;
        const Point along = std::sqrt(1 - sine * sine) * arm;
        const Point across = sine * Point{-arm.y, arm.x};
        if (!m_left || Cross(along + across, *m_left) > 0)
            m_left = along + across;
        if (!m_right || Cross(*m_right, along - across) > 0)
            m_right = along - across;
    }

private:
    Point m_origin;
    std::optional<Point> m_left;
    std::optional<Point> m_right;
};

/// Lines that one line can stand for.
struct Run
{
    explicit Run(const Line& line) : start(line.GetStartPoint()), corner(line.GetEndPoint()), end(corner), fan(start) {}

    Point start;
    Point corner; ///< where its last line ended
    Point end;    ///< there, or where short lines have led since
    Fan fan;      ///< passes the corners between
};

/// Gathers lines in a run for as long as one line can stand for all of them.
class SegmentsMerger
{
public:
    explicit SegmentsMerger(double tolerance) : m_tolerance(tolerance) {}

    /// Takes lines and arcs.
    Contour Merge(const Contour& contour)
    {
        for (const Contour::Element& element : contour.GetElements())
            VisitGeometry(*element, [this](const Line& line) { Add(line); }, [this](const Arc& arc) { Add(arc); });
        if (IsClosed(contour))
            Close();
        EmitRun();
        return std::move(m_result);
    }

private:
    /// Short lines only move the end along, until many of them in a row have led away.
    void Add(const Line& line)
    {
        if (line.GetLength() > m_tolerance)
            return AddLong(line);

        if (!m_run && IsEmpty() && !m_start)
            m_start = line.GetStartPoint();
        const Point& last = m_run ? m_run->corner : IsEmpty() ? *m_start : m_result.GetEndPoint();
        if (!IsNear(last, line.GetEndPoint()))
        {
            if (m_run)
                m_run->end = last;
            AddLong(Line(last, line.GetEndPoint()));
        }
        else if (m_run)
            m_run->end = line.GetEndPoint();
    }

    void AddLong(const Line& line)
    {
        if (!m_run)
            m_run = Run({IsEmpty() ? line.GetStartPoint() : m_result.GetEndPoint(), line.GetEndPoint()});
        else if (ContinuesRun(line))
        {
            m_run->fan.Narrow(m_run->end, m_tolerance);
            m_run->corner = line.GetEndPoint();
            m_run->end = m_run->corner;
        }
        else
        {
            EmitRun();
            m_run = Run(line);
        }
    }

    /// A line takes the place of an arc that hardly turns. It may be long.
    void Add(const Arc& arc)
    {
        const Point start = arc.GetStartPoint();
        if (std::abs(arc.GetSweepAngle()) <= m_tolerance || arc.GetRadius() <= m_tolerance ||
            arc.GetLength() <= m_tolerance)
            return Add(Line(start, arc.GetEndPoint()));

        if (m_run && IsNear(m_run->end, start))
            m_run->end = start;
        EmitRun();
        if (!IsEmpty() && m_result.GetEndPoint() != start)
            m_result.PushBack(Line(m_result.GetEndPoint(), start));
        m_result.PushBack(arc);
    }

    /// Whether one line to the end of this one passes all corners before it within the tolerance.
    [[nodiscard]] bool ContinuesRun(const Line& line) const
    {
        const Point& corner = m_run->end;
        const Point end = line.GetEndPoint();
        const double toCorner = vxMinSquaredDistance::Calculate(corner, m_run->start, end).squaredDistance;
        return IsNear(corner, line.GetStartPoint()) && toCorner < m_tolerance * m_tolerance &&
               IsInExtent(corner, m_run->start, end, m_tolerance) && m_run->fan.Contains(end);
    }

    [[nodiscard]] bool IsClosed(const Contour& contour) const
    {
        return m_run ? IsClosedWithinTolerance(contour, m_tolerance) : contour.IsClosed();
    }

    /// Leads the run, or the end of the last arc, to the start of the result.
    void Close()
    {
        if (IsEmpty())
            m_run.reset();
        else if (m_run)
            m_run->end = m_result.GetStartPoint();
        else
            m_run = Run({m_result.GetEndPoint(), m_result.GetStartPoint()});
    }

    void EmitRun()
    {
        if (m_run && m_run->start != m_run->end)
            m_result.PushBack(Line(m_run->start, m_run->end));
        m_run.reset();
    }

    [[nodiscard]] bool IsEmpty() const { return m_result.GetElements().empty(); }
    [[nodiscard]] bool IsNear(const Point& a, const Point& b) const
    {
        return GetSquaredLength(b - a) <= m_tolerance * m_tolerance;
    }

    double m_tolerance;
    Contour m_result;
    std::optional<Run> m_run;     ///< still to come into the result
    std::optional<Point> m_start; ///< of the short lines in front
};

} // namespace

Contour MergeSegments(const Contour& contour, double tolerance)
{
    const Contour flat = RemovePoints(vx2dContourUtils::FlattenContour(contour));
    return flat.GetElements().empty() ? Contour() : SegmentsMerger(tolerance).Merge(flat);
}

} // namespace cadcam::vxRevolvedProfileNormalization
