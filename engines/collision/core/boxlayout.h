#pragma once

#include <engines/collision/core/BoxNode.h>
#include <engines/collision/core/Pose.h>
#include <engines/collision/core/Triangle.h>

#include <span>
#include <vector>

/// How triangles are divided among nested boxes.
namespace collision
{

/// Puts triangles that are close together side by side. FitBoxes relies on it.
/// @returns the old places of the triangles in their new order
[[nodiscard]] std::vector<std::uint32_t> ArrangeTriangles(std::span<const Triangle> triangles);

/// @param triangles in the order that ArrangeTriangles gave
/// @param origin from where the boxes count their centres. Near their middle rounding does least.
[[nodiscard]] std::vector<BoxNode> FitBoxes(std::span<const Triangle> triangles, const Vector& origin);

}
