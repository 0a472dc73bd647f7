#pragma once

#include <cadcam/values/tolerances.h>
#include <cadcam/values/vxTPoint3d.h>

#include <misc/numbers/comparison.h>

/// When the numbers of posted moves count as equal.
namespace post
{

[[nodiscard]] inline bool IsNear(double left, double right) noexcept
{
    return misc::IsClose(left, right, cadcam::Rounding);
}
[[nodiscard]] inline bool IsNear(const cadcam::vxTPoint3d<double>& left,
                                 const cadcam::vxTPoint3d<double>& right) noexcept
{
    return IsNear(left.x, right.x) && IsNear(left.y, right.y) && IsNear(left.z, right.z);
}

} // namespace post
