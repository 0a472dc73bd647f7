#pragma once

#include <cadcam/curves/vx2dGeometry.h>

namespace cadcam
{

/// Whether the curves are of the same kind and agree in every number exactly; contours, in every element. So a line
/// never equals a polyline through the same two points. IsTwinGeometry (cadcam/offset) lets rounding pass.
/// @param ignoreDirection whether a curve also equals the one that runs back along it
[[nodiscard]] bool IsEqual(const vx2dGeometry<double>& a, const vx2dGeometry<double>& b, bool ignoreDirection = false);

} // namespace cadcam
