#include <cadcam/curves/vx2dArc.h>
#include <cadcam/curves/vx2dLine.h>
#include <cadcam/toolprofiles/OutlinePen.h>

namespace cadcam
{

void OutlinePen::LineTo(const Point& point)
{
    constexpr double ShortestLine = 1e-12;
    if (GetLength(point - m_end) <= ShortestLine)
        return;
    m_outline.PushBack(vx2dLine<double>(m_end, point));
    m_end = point;
}

void OutlinePen::Arc(const Point& centre, double radius, double startAngle, double sweepAngle)
{
    const vx2dArc<double> arc(centre, radius, startAngle, sweepAngle);
    m_outline.PushBack(arc);
    m_end = arc.GetEndPoint();
}

} // namespace cadcam
