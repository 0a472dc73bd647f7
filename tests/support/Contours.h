#pragma once

#include <cadcam/curves/kindofcurve.h>
#include <cadcam/curves/vx2dContour.h>

#include <string>

namespace tests
{

/// Holds copies of the curves, in this order.
template <class... Curves>
cadcam::vx2dContour<double> MakeContour(const Curves&... curves)
{
    cadcam::vx2dContour<double> contour;
    (contour.PushBack(curves), ...);
    return contour;
}

/// "AL" for an arc and a line behind it.
inline std::string GetKinds(const cadcam::vx2dContour<double>& contour)
{
    using namespace cadcam::vxGeometryUtils;
    std::string kinds;
    for (const auto& element : contour.GetElements())
        kinds += IsArc(*element) ? 'A' : IsLine(*element) ? 'L' : 'P';
    return kinds;
}

} // namespace tests
