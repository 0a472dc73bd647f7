#include <cadcam/contours/reconstructing.h>

#include <cadcam/curves/arcs.h>
#include <cadcam/curves/visitgeometry.h>
#include <cadcam/values/tolerances.h>
#include <cadcam/values/vectors.h>

#include <algorithm>
#include <cmath>
#include <vector>

namespace cadcam
{
namespace
{

using Point = vxTPoint2d<double>;
using Curve = misc::vxAutoPointer<vx2dGeometry<double>>;

/// Through the point, with the arc's middle opposite to it.
vx2dArc<double> MakeCircle(const vx2dArc<double>& arc, const Point& point, const Point& middle)
{
    const bool hasLength = std::abs(arc.GetSweepAngle()) > Rounding;
    const Point centre = hasLength ? 0.5 * (middle + point) : arc.GetCenter();
    const double sweep = !hasLength ? 0 : arc.IsClockwise() ? -360 : 360;
    const Point radius = point - centre;
    return {centre, GetLength(radius), GetAngleDeg(radius), sweep, point, point};
}

/// Whether the arc still bends with other ends. They may have flattened it, or passed the middle of a short one: then
/// only a huge arc would lead through all three points.
bool Bends(const vx2dArc<double>& arc, const Point& start, const Point& middle, const Point& end)
{
    if (std::abs(arc.GetSweepAngle()) > 180)
        return true;
    const Point way = end - start;
    const bool isBetween = Dot(middle - start, way) > 0 && Dot(end - middle, way) > 0;
    const double chord = GetLength(way);
    const double height = std::abs(Cross(middle - start, way)) / chord;
    return isBetween && 8 * height * height > 3 * chord * Rounding; // by how much it is longer than the line
}

Curve Reconstruct(const vx2dArc<double>& arc, const Point& start, const Point& end)
{
    const Point middle = arc.GetPointAtAngle(arc.GetStartAngle() + arc.GetSweepAngle() / 2);
    if (start == end)
        return misc::MakeAutoPointer<vx2dArc<double>>(MakeCircle(arc, start, middle));

    const double chord = GetLength(arc.GetStartPoint() - arc.GetEndPoint());
    if (std::abs(chord - arc.GetLength()) > Rounding && Bends(arc, start, middle, end))
        return misc::MakeAutoPointer<vx2dArc<double>>(CreateArcThroughThreePoints(start, middle, end));
    return misc::MakeAutoPointer<vx2dLine<double>>(start, end);
}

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

Curve ReconstructGeometry(const vx2dGeometry<double>& curve, const Point& start, const Point& end)
{
    return VisitGeometry(
        curve,
        [&](const vx2dArc<double>& arc) { return Reconstruct(arc, start, end); },
        [&](const vx2dLine<double>&) -> Curve { return misc::MakeAutoPointer<vx2dLine<double>>(start, end); });
}

bool CanMoveEnd(const vx2dArc<double>& arc, double distance, double tolerance) noexcept
{
    constexpr double LargestChange = 10; // tolerances

    // The whole arc turns and grows with the line between its ends.
    const double chord = GetLength(arc.GetEndPoint() - arc.GetStartPoint());
    const bool comesBack = std::abs(arc.GetSweepAngle()) > 180;
    if (comesBack && distance > chord / 4) // that line would turn too far
        return false;
    const double reach = comesBack ? 2 * arc.GetRadius() : chord;
    return distance * reach <= LargestChange * tolerance * chord;
}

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
