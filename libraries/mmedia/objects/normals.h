#pragma once

#include <cadcam/values/vxTPoint3d.h>

#include <cmath>

namespace mmedia
{

/// With length 1, or the null vector for one without length.
[[nodiscard]] inline cadcam::vxTPoint3d<float> MakeNormal(const cadcam::vxTPoint3d<float>& vector) noexcept
{
    const float length = GetLength(vector);
    return length > 0 ? 1 / length * vector : cadcam::vxTPoint3d<float>();
}

/// Whether an edge is to be seen between surfaces of these normals. Neither those that hardly differ make one nor the
/// two sides of a sheet, nor a surface without a normal.
/// @param cosine of the smallest angle that counts
[[nodiscard]] inline bool IsEdgeBetween(const cadcam::vxTPoint3d<float>& left, const cadcam::vxTPoint3d<float>& right,
                                        float cosine) noexcept
{
    constexpr cadcam::vxTPoint3d<float> NoNormal;
    return left != NoNormal && right != NoNormal && std::abs(Dot(left, right)) < cosine;
}

} // namespace mmedia
