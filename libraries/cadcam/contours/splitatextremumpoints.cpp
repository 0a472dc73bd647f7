#include <cadcam/contours/splitatextremumpoints.h>

#include <cadcam/curves/measuring/vxGeometryEvaluator.h>
#include <cadcam/curves/visitgeometry.h>
#include <cadcam/values/tolerances.h>

#include <algorithm>
#include <cmath>
#include <numbers>

namespace cadcam
{

std::vector<vx2dArc<double>> SplitArcAtExtremumPoints(const vx2dArc<double>& arc, double tolerance)
{

    const double from = arc.GetStartAngle();
    const auto [low, high] = std::minmax({from, from + arc.GetSweepAngle()});
    std::vector<vxTPoint2d<double>> points = {arc.GetStartPoint()};
    for (int quarter = -8; quarter <= 8; ++quarter)
    {
        const double angle = 90.0 * (arc.IsClockwise() ? -quarter : quarter);
        if (!(low < angle - Rounding && angle < high - Rounding))
            continue;
        const double toEnd = std::min(angle - low, high - angle) * std::numbers::pi / 180;
        if (2 * arc.GetRadius() * std::sin(toEnd / 2) > tolerance)
            points.push_back(arc.GetPointAtAngle(angle));
    }
    if (points.size() == 1)
        return {arc};

    points.push_back(arc.GetEndPoint());
    std::vector<vx2dArc<double>> pieces;
    for (std::size_t i = 1; i < points.size(); ++i)
        pieces.emplace_back(arc.GetCenter(), points[i - 1], points[i], arc.IsClockwise());
    return pieces;
}

vx2dContour<double> SplitAtExtremumPoints(const vx2dContour<double>& contour, double tolerance)
{
    vx2dContour<double> split;
    for (const auto& element : contour.GetElements())
        VisitGeometry(
            *element,
            [&](const vx2dArc<double>& arc)
            {
                for (const vx2dArc<double>& piece : SplitArcAtExtremumPoints(arc, tolerance))
                    split.PushBack(piece);
            },
            [&](const vx2dLine<double>& line) { split.PushBack(line); },
            [&](const vx2dPoint<double>& point) { split.PushBack(point); });
    return split;
}

vx2dContour<double> SplitAtExtremumPoints(const vx2dContour<double>& contour)
{
    return SplitAtExtremumPoints(contour, RelativeRounding * GetScale(contour));
}

} // namespace cadcam
