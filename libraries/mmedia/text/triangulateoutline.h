#pragma once

#include <array>
#include <vector>

namespace mmedia
{

/// What lies within an odd number of the closed contours, as triangles: three points each.
[[nodiscard]] std::vector<std::array<float, 2>>
TriangulateOutline(const std::vector<std::vector<std::array<float, 2>>>& contours);

} // namespace mmedia
