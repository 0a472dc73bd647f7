#pragma once

#include <engines/collision/core/hashes.h>

#include <cstdint>
#include <span>
#include <vector>

namespace collision
{

/// Of a mesh in which everything was drawn from both sides, the triangles that were drawn again. It is closed without
/// them.
/// @returns nothing when that can't be told from the order in which they come
[[nodiscard]] std::vector<std::uint32_t> FindCopies(std::span<const Corners> corners, std::size_t pointCount);

}
