#include <cadcam/cutters/polylinecutters.h>

#include <cadcam/cutters/vx2dCircleCutter.h>
#include <cadcam/cutters/vx2dRectangleCutter.h>

namespace intersect
{

Cutters BuildPolyLineCutters(const cadcam::vx2dPolyLine<double>& polyLine, double halfWidth)
{
    Cutters cutters;
    for (const auto& line : polyLine.GetLines())
        if (line.GetStartPoint() != line.GetEndPoint())
            cutters.push_back(misc::MakeAutoPointer<vx2dRectangleCutter>(line, halfWidth));
    for (const auto& point : polyLine.GetPoints())
        cutters.push_back(misc::MakeAutoPointer<vx2dCircleCutter>(point, halfWidth));
    return cutters;
}

bool IsGeometryCoveredByCutters(const cadcam::vx2dGeometry<double>& curve, const Cutters& cutters)
{
    const auto box = curve.GetBoundingBox();
    ParameterIntervals kept = {{0, 1}};
    for (const auto& cutter : cutters)
    {
        if (!cutter->GetBoundingBox().Intersects(box))
            continue;
        kept = IntersectParameterIntervals(kept, cutter->GetKeptIntervals(curve), 0);
        if (kept.empty())
            return true;
    }
    return false;
}

bool IsGeometryNearPolyLine(const cadcam::vx2dGeometry<double>& curve, const cadcam::vx2dPolyLine<double>& polyLine,
                            double tolerance)
{
    return IsGeometryCoveredByCutters(curve, BuildPolyLineCutters(polyLine, tolerance));
}

} // namespace intersect
