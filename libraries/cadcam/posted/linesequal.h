#pragma once

#include <cadcam/curves/vx3dLine.h>

#include <algorithm>
#include <vector>

namespace cadcam
{

/// Whether the lines run between exactly the same points, in the same order.
template <class T>
[[nodiscard]] bool AreLinesEqual(const std::vector<vx3dLine<T>>& left, const std::vector<vx3dLine<T>>& right)
{
    const auto isEqual = [](const vx3dLine<T>& one, const vx3dLine<T>& other)
    { return one.GetStartPoint() == other.GetStartPoint() && one.GetEndPoint() == other.GetEndPoint(); };
    return std::ranges::equal(left, right, isEqual);
}

} // namespace cadcam
