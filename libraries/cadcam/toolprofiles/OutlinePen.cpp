/*
 * Builds an outline piece by piece from the pen's place, m_end, which moves on only when a piece
 * is added. A skipped tiny piece therefore leaves no gap: the next one starts at the old place.
 */
#include <cadcam/toolprofiles/OutlinePen.h>
#include <cadcam/curves/vx2dArc.h>
#include <cadcam/curves/vx2dLine.h>
#include <cadcam/tools/revolved/degrees.h>
#include <cadcam/values/tolerances.h>

#include <algorithm>

namespace cadcam
{

namespace
{

} // namespace

void OutlinePen::LineTo(const Point& point)
{
    if (GetLength(point - m_end) <= Rounding)
        return;
    m_outline.PushBack(vx2dLine<double>(m_end, point));
    m_end = point;
}

void OutlinePen::ConeTo(double radius, double angle)
{
    // From (0, 0), radius 5 and angle 59 the cone rises 5 * tan(31), about 3.
    if (radius > m_end.x)
        LineTo({radius, m_end.y + (radius - m_end.x) * degrees::Tan(90 - angle)});
}

void OutlinePen::FlankTo(double height, double lean)
{
    if (height > m_end.y)
        LineTo({m_end.x + (height - m_end.y) * degrees::Tan(lean), height});
}

void OutlinePen::Corner(double radius, double sweep)
{
    // The centre lies straight above the pen, so the arc starts at 270 degrees and leaves
    // horizontally.
    Arc({m_end.x, m_end.y + radius}, radius, 270, sweep);
}

void OutlinePen::RoundedEnd(double radius, double cornerRadius, double sweep)
{
    const double corner = std::min(cornerRadius, radius);
    LineTo({radius - corner, m_end.y});
    Corner(corner, sweep);
}

void OutlinePen::ArcTo(const Point& point, const Point& centre)
{
    const Point arm = m_end - centre;
    const Point way = point - centre;
    // The arc ends where the ray from the centre to the point cuts the circle; the line covers the
    // rest.
    const Point end = centre + (GetLength(arm) / GetLength(way)) * way;
    if (Cross(arm, way) > 0 && GetLength(end - m_end) > Rounding)
    {
        m_outline.PushBack(vx2dArc<double>(centre, m_end, end, false));
        m_end = end;
    }
    LineTo(point);
}

void OutlinePen::Arc(const Point& centre, double radius, double startAngle, double sweep)
{
    if (radius <= Rounding)
        return;
    const Point end = vx2dArc<double>(centre, radius, startAngle, sweep).GetEndPoint();
    m_outline.PushBack(vx2dArc<double>(centre, radius, startAngle, sweep, m_end, end));
    m_end = end;
}

} // namespace cadcam
