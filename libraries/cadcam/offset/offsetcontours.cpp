#include <cadcam/offset/offsetcontours.h>

#include <cadcam/errors/raising.h>

#include <cmath>

namespace cadcam
{

std::vector<vx2dContour<double>> OffsetContours(const std::vector<vx2dContour<double>>& contours, double distance)
{
    if (!(std::abs(distance) <= 1e-12))
        ThrowNotImplemented();
    return CopyContours(contours);
}

std::vector<vx2dContour<double>> OffsetPolylines(const std::vector<vx2dPolyLine<double>>& polyLines, double distance)
{
    return OffsetContours(PolyLinesToContours(polyLines), distance);
}

} // namespace cadcam
