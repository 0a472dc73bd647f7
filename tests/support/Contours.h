#pragma once

#include <cadcam/curves/vx2dContour.h>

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

} // namespace tests
