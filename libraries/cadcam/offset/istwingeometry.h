#pragma once

#include <cadcam/curves/vx2dGeometry.h>

namespace cadcam
{

/// Whether both are the same curve and run the same way, but for rounding. Contours are when their elements are, one by
/// one. Single points never are.
/// @throws misc::vxException "Not implemented" for a polyline
[[nodiscard]] bool IsTwinGeometry(const vx2dGeometry<double>& a, const vx2dGeometry<double>& b);

} // namespace cadcam
