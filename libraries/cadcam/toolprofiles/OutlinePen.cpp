#include <cadcam/curves/vx2dArc.h>
#include <cadcam/curves/vx2dLine.h>
#include <cadcam/toolprofiles/OutlinePen.h>

namespace cadcam
{

namespace
{

constexpr double ShortestPiece = 1e-12;

} // namespace

void OutlinePen::LineTo(const Point& point)
{
    if (GetLength(point - m_end) <= ShortestPiece)
        return;
    m_outline.PushBack(vx2dLine<double>(m_end, point));
    m_end = point;
}

void OutlinePen::Arc(const Point& centre, double radius, double startAngle, double sweepAngle)
{
    const Point end = vx2dArc<double>(centre, radius, startAngle, sweepAngle).GetEndPoint();
    m_outline.PushBack(vx2dArc<double>(centre, radius, startAngle, sweepAngle, m_end, end));
    m_end = end;
}

void OutlinePen::Corner(double radius, double sweepAngle)
{
    if (radius > ShortestPiece)
        Arc({m_end.x, m_end.y + radius}, radius, 270, sweepAngle);
}

} // namespace cadcam
