/*
 * Cuts with the rectangle between two offsets of a line, one on each side. The offsets give the
 * bounding box, the corners and a closed polygon for the crossings, while IsInside works from the
 * line itself and needs no polygon. The base class joins the two: crossings split a curve, and
 * points within the pieces decide what goes.
 */
#include <cadcam/cutters/vx2dRectangleCutter.h>

#include <cadcam/curves/appenddistinct.h>
#include <cadcam/curves/isequal.h>
#include <cadcam/curves/making/offsetline.h>
#include <cadcam/curves/meeting/vxIsIntersect.h>

#include <cmath>

namespace intersect
{
namespace
{

using Point = vx2dCutter::Point;

vx2dCutter::Box MakeBox(const vx2dCutter::Line& left, const vx2dCutter::Line& right)
{
    vx2dCutter::Box box = left.GetBoundingBox();
    box.Extend(right.GetBoundingBox());
    return box;
}

// Runs along the left side and back along the right one, then repeats the first point to close the
// outline. With half width 0 the sides coincide.
std::vector<Point> MakePolygon(const vx2dCutter::Line& left, const vx2dCutter::Line& right)
{
    std::vector<Point> points;
    for (const Point& point :
         {left.GetStartPoint(), left.GetEndPoint(), right.GetEndPoint(), right.GetStartPoint(), left.GetStartPoint()})
        cadcam::AppendDistinct(points, point);
    return points;
}

} // namespace

// The offsets are made here once and handed on, because the base class needs them before the
// members exist.
vx2dRectangleCutter::vx2dRectangleCutter(const Line& line, double halfWidth)
    : vx2dRectangleCutter(line, halfWidth, cadcam::OffsetLine(line, halfWidth, halfWidth),
                          cadcam::OffsetLine(line, -halfWidth, -halfWidth))
{
}

vx2dRectangleCutter::vx2dRectangleCutter(const Line& line, double halfWidth, const Line& left, const Line& right)
    : vx2dCutter(MakeBox(left, right), MakePolygon(left, right)),
      m_line(line),
      m_halfWidth(halfWidth),
      m_left(left),
      m_right(right),
      m_polygon(MakePolygon(left, right))
{
}

bool vx2dRectangleCutter::IsInside(const Point& point) const
{
    constexpr double Margin = 1.0000000474974513e-15;

    const Point direction = m_line.GetEndPoint() - m_line.GetStartPoint();
    const Point arm = point - m_line.GetStartPoint();
    const double squaredLength = GetSquaredLength(direction);
    // Both products carry the length of the line as a factor, which saves a division. For a line
    // from (0, 0) to (4, 0), half width 1 and the point (3, 1), along is 12 of 16 and the cross
    // product is 4 against a limit of 4, so the point is inside.
    const double along = Dot(direction, arm);
    return squaredLength * Margin + along >= 0 && squaredLength * Margin + squaredLength >= along &&
           std::abs(m_halfWidth) * std::sqrt(squaredLength) * (1 + Margin) >= std::abs(Cross(direction, arm));
}

bool vx2dRectangleCutter::IsLineOnBoundary(const Line& line) const
{
    // Only the two offset sides count. A line along one of the ends is judged by its points like
    // any other.
    return IsEqual(line, m_left, true) || IsEqual(line, m_right, true);
}

std::vector<double> vx2dRectangleCutter::GetIntersectionParameters(const cadcam::vx2dGeometry<double>& curve) const
{
    return cadcam::vxIsIntersect::GetIntersectionParameters(curve, m_polygon);
}

} // namespace intersect
