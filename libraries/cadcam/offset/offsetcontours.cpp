/*
 * Sends outlines either to a plain copy or to vx2dContourOffsetterImpl, depending on the size of
 * the distance. Polylines are thinned first and then take the same way as contours.
 */
#include <cadcam/offset/offsetcontours.h>

#include <cadcam/contours/vxParallelSegmentsEliminator.h>
#include <cadcam/offset/vx2dContourOffsetterImpl.h>
#include <cadcam/values/tolerances.h>

#include <cmath>

namespace cadcam
{
namespace
{

bool IsCopy(double distance)
{
    return std::abs(distance) <= Rounding;
}

} // namespace

std::vector<vx2dContour<double>> OffsetContours(const std::vector<vx2dContour<double>>& contours, double distance)
{
    return IsCopy(distance) ? CopyContours(contours)
                            : vx2dContourOffsetterImpl::OffsetClosedContours(contours, distance);
}

std::vector<vx2dContour<double>> OffsetPolylines(const std::vector<vx2dPolyLine<double>>& polyLines, double distance)
{
    if (IsCopy(distance))
        return PolyLinesToContours(polyLines);
    std::vector<vx2dPolyLine<double>> thinned;
    for (const auto& polyLine : polyLines)
        thinned.push_back(vxParallelSegmentsEliminator::EliminateInPolyline(polyLine, 1e-7, ClosingJoint::Dissolved));
    // OffsetContours asks IsCopy again with the same distance, so thinned outlines go to the
    // offsetter and not to the copy.
    return OffsetContours(PolyLinesToContours(thinned), distance);
}

} // namespace cadcam
