#include <cadcam/contours/closecontour.h>

#include <cadcam/contours/reconstructing.h>
#include <cadcam/curves/arcs.h>
#include <cadcam/curves/visitgeometry.h>

namespace cadcam
{
namespace
{

using Point = vxTPoint2d<double>;
using Curve = misc::vxAutoPointer<vx2dGeometry<double>>;

Curve MoveEndPoints(const vx2dGeometry<double>& curve, const Point& start, const Point& end)
{
    const auto move = [&](const vx2dArc<double>& arc) -> Curve
    {
        if (start == end)
            return ReconstructGeometry(arc, start, end);
        // Never null: ends that move by 5e-7 can't pass the middle by more than is tolerated.
        const Point middle = arc.GetPointAtAngle(arc.GetStartAngle() + arc.GetSweepAngle() / 2);
        return CreateCurveThroughThreePoints(start, middle, end);
    };
    return VisitGeometry(curve, move,
                         [&](const vx2dLine<double>& line) { return ReconstructGeometry(line, start, end); });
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
    constexpr double SquaredNoise = 1e-24 + 1e-12;

    const Point start = contour.GetStartPoint();
    const Point end = contour.GetEndPoint();
    if (start == end)
        return;
    if (GetSquaredLength(start - end) <= SquaredNoise)
        JoinEnds(contour, 0.5 * (start + end));
    else
        contour.PushBack(vx2dLine<double>(end, start));
}

} // namespace cadcam
