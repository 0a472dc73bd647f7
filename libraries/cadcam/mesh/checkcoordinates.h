#pragma once

#include <cadcam/values/vxTPoint3d.h>

#include <vector>

namespace cadcam
{

/// For float and double.
/// @throws misc::vxException 3514 for a coordinate beyond 3e38 or one that is no number
template <class T>
void CheckCoordinates(const std::vector<vxTPoint3d<T>>& points);

} // namespace cadcam
