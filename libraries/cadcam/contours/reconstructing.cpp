#include <cadcam/contours/reconstructing.h>

#include <cadcam/curves/making/newends.h>
#include <cadcam/curves/visitgeometry.h>

#include <algorithm>
#include <cmath>
#include <vector>

namespace cadcam
{
namespace
{

using Point = vxTPoint2d<double>;

void AppendBetween(vx2dContour<double>& contour, const vx2dGeometry<double>& curve, const Point& start,
                   const Point& end, double tolerance)
{
    const Point ownStart = curve.GetStartPoint();
    const Point ownEnd = curve.GetEndPoint();
    const double distance = std::max(GetLength(start - ownStart), GetLength(end - ownEnd));
    const bool canMove =
        start == end || VisitGeometry(
                            curve,
                            [&](const vx2dArc<double>& arc) { return CanMoveEnd(arc, distance, tolerance); },
                            [](const vx2dGeometry<double>&) { return true; });
    if (canMove)
    {
        contour.PushBack(ReconstructGeometry(curve, start, end));
        return;
    }
    if (start != ownStart)
        contour.PushBack(vx2dLine<double>(start, ownStart));
    contour.PushBack(curve);
    if (end != ownEnd)
        contour.PushBack(vx2dLine<double>(ownEnd, end));
}

} // namespace

vx2dContour<double> ReconstructContour(const vx2dContour<double>& contour, double tolerance)
{
    const Point start = contour.GetStartPoint();
    const Point end = contour.GetEndPoint();
    const bool isClosed = GetLength(start - end) <= tolerance;
    const auto& elements = contour.GetElements();

    // Each element runs from the joint with its own number to the next one.
    std::vector<Point> joints = {isClosed ? 0.5 * (end + start) : start};
    for (std::size_t next = 1; next < elements.size(); ++next)
        joints.push_back(0.5 * (elements[next - 1]->GetEndPoint() + elements[next]->GetStartPoint()));
    joints.push_back(isClosed ? Point(joints.front()) : end);

    vx2dContour<double> reconstructed;
    for (std::size_t index = 0; index < elements.size(); ++index)
        AppendBetween(reconstructed, *elements[index], joints[index], joints[index + 1], tolerance);
    return reconstructed;
}

} // namespace cadcam
