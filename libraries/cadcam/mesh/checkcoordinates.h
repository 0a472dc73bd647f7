#pragma once

#include <cadcam/values/vxTPoint3d.h>

#include <vector>

namespace cadcam
{

/// For float and double.
/// @throws misc::vxException InfiniteCoordinates for a coordinate beyond 3e38 or one that is no number
template <class T>
void CheckCoordinates(const std::vector<vxTPoint3d<T>>& points);

/// Serves those who check coordinates as they come.
/// @throws misc::vxException InfiniteCoordinates
[[noreturn]] void ThrowInfiniteCoordinates();

} // namespace cadcam
