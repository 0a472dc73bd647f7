#pragma once

#include <cadcam/values/vxTPoint2d.h>

namespace cadcam
{

/// Which way the path from a over b to c turns: 1 to the left, -1 to the right, 0 when the points lie on one line.
///
/// Never wrong by rounding, for coordinates up to 1e150. So answers for different points always agree with each other,
/// which algorithms over whole outlines rest on.
[[nodiscard]] int GetTurn(const vxTPoint2d<double>& a, const vxTPoint2d<double>& b,
                          const vxTPoint2d<double>& c) noexcept;

} // namespace cadcam
