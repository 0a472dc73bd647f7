#include <cadcam/toolprofiles/istoolprofilemonotonic.h>
#include <cadcam/curves/making/polygonizing.h>
#include <cadcam/toolprofiles/approximatetool.h>
#include <cadcam/values/tolerances.h>

#include <algorithm>
#include <cmath>

namespace cadcam
{

bool IsToolProfileMonotonic(const vxTool& tool, double tolerance)
{
    const std::optional<vxRevolvedToolApproximation> outlines = ApproximateTool(tool);
    if (!outlines)
        return false;
    const bool hasShank = !outlines->GetProfile(ToolParts::NonCuttingPart).GetElements().empty();
    const ToolParts::Mask parts = hasShank ? ToolParts::Shaft : ToolParts::Shaft | ToolParts::Arbor;
    return IsContourMonotonic(outlines->GetProfile(parts), tolerance);
}

bool IsContourMonotonic(const vx2dContour<double>& contour, double tolerance)
{
    const std::vector<vxTPoint2d<double>> points = PolygonizeGeometry(contour, tolerance).GetPoints();
    const auto isFault = [&](const auto& point, const auto& next)
    {
        const bool isAtTop = std::abs(point.y - points.back().y) <= Rounding;
        return next.y < point.y - Rounding || (next.x < point.x - Rounding && !isAtTop);
    };
    return !points.empty() && std::ranges::adjacent_find(points, isFault) == points.end();
}

} // namespace cadcam
