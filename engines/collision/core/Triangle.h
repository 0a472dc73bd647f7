/*
 * Keeps the corners of a triangle as floats and derives its normal and its middle in double.
 */
#pragma once

#include <engines/collision/core/Pose.h>

#include <array>

namespace collision
{

using Triangle = std::array<cadcam::vxTPoint3d<float>, 3>;

/// The normal may have any length.
[[nodiscard]] inline Vector GetNormal(const Triangle& triangle) noexcept
{
    // Its length is twice the area, so it vanishes when the corners lie in a line.
    return Cross(Vector(triangle[1]) - Vector(triangle[0]), Vector(triangle[2]) - Vector(triangle[1]));
}

[[nodiscard]] inline Vector GetMiddle(const Triangle& triangle) noexcept
{
    return 1.0 / 3 * (Vector(triangle[0]) + Vector(triangle[1]) + Vector(triangle[2]));
}

}
