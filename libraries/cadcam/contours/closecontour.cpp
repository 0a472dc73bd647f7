/*
 * Compares the two ends of a contour and makes them one point. A small gap is split evenly between
 * the first and the last element, provided that both can follow; otherwise a line from the end
 * back to the start is appended.
 */
#include <cadcam/contours/closecontour.h>

#include <cadcam/curves/making/arcs.h>
#include <cadcam/curves/making/newends.h>
#include <cadcam/curves/measuring/vxGeometryEvaluator.h>
#include <cadcam/curves/visitgeometry.h>

namespace cadcam
{
namespace
{

using Point = vxTPoint2d<double>;
using Curve = misc::vxAutoPointer<vx2dGeometry<double>>;

constexpr double Noise = 1e-6;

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
    // Both ends belong to the same curve here, so one call has to move them together.
    if (elements.size() == 1)
    {
        elements.front() = MoveClosingEnds(*elements.front(), joint, joint);
        return;
    }
    // The new first element waits here until the last one is made, too. MoveClosingEnds may throw,
    // and the contour must then still hold its old elements.
    Curve first = MoveClosingEnds(*elements.front(), joint, elements.front()->GetEndPoint());
    elements.back() = MoveClosingEnds(*elements.back(), elements.back()->GetStartPoint(), joint);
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
    // Each end travels half the gap: ends 8e-7 apart move by 4e-7 each.
    if (gap <= Noise && CanBothMove(contour, gap / 2))
        JoinEnds(contour, 0.5 * (start + end));
    else
        contour.PushBack(vx2dLine<double>(end, start));
}

} // namespace cadcam
