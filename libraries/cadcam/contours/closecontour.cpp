#include <cadcam/contours/closecontour.h>

#include <cadcam/contours/reconstructing.h>
#include <cadcam/curves/arcs.h>
#include <cadcam/curves/visitgeometry.h>
#include <cadcam/curves/vxGeometryEvaluator.h>

namespace cadcam
{
namespace
{

using Point = vxTPoint2d<double>;
using Curve = misc::vxAutoPointer<vx2dGeometry<double>>;

constexpr double Noise = 1e-6;

Curve MoveEndPoints(const vx2dGeometry<double>& curve, const Point& start, const Point& end)
{
    const auto move = [&](const vx2dArc<double>& arc) -> Curve
    {
        if (start == end)
            return ReconstructGeometry(arc, start, end);
        // Never null: ends that move so little can't pass the middle by more than is tolerated.
        return CreateCurveThroughThreePoints(start, vxGeometryEvaluator::GetPointFromParameter(arc, 0.5), end);
    };
    return VisitGeometry(
        curve, move, [&](const vx2dLine<double>& line) { return ReconstructGeometry(line, start, end); });
}

/// Between the elements of a contour: an arc on its own becomes a full circle.
bool CanBothMove(const vx2dContour<double>& contour, double distance)
{
    const auto canMove = [distance](const vx2dGeometry<double>& curve)
    {
        return VisitGeometry(
            curve,
            [distance](const vx2dArc<double>& arc) { return CanMoveEnd(arc, distance, Noise); },
            [](const vx2dGeometry<double>&) { return true; });
    };
    const auto& elements = contour.GetElements();
    return elements.size() == 1 || (canMove(*elements.front()) && canMove(*elements.back()));
}

void JoinEnds(vx2dContour<double>& contour, const Point& joint)
{
    auto& elements = contour.GetElements();
    if (elements.size() == 1)
    {
        elements.front() = MoveEndPoints(*elements.front(), joint, joint);
        return;
    }
    Curve first = MoveEndPoints(*elements.front(), joint, elements.front()->GetEndPoint());
    elements.back() = MoveEndPoints(*elements.back(), elements.back()->GetStartPoint(), joint);
    elements.front() = std::move(first);
}

} // namespace

void CloseContour(vx2dContour<double>& contour)
{
    const Point start = contour.GetStartPoint();
    const Point end = contour.GetEndPoint();
    if (start == end)
        return;
    const double gap = GetLength(start - end);
    if (gap <= Noise && CanBothMove(contour, gap / 2))
        JoinEnds(contour, 0.5 * (start + end));
    else
        contour.PushBack(vx2dLine<double>(end, start));
}

} // namespace cadcam
