#pragma once

#include <engines/collision/core/Tree.h>

#include <cstdint>
#include <vector>

namespace collision
{

/// For each piece the largest one around all of it, or itself: what sticks out of another is no cavity there.
/// @param enclosedBy the piece that each triangle of the tree bounds
/// @param areTwoSided pieces that were drawn from both sides. Only others of the same kind count as around them.
/// @param volumes below 0 for pieces whose triangles face inwards
[[nodiscard]] std::vector<std::uint32_t> FindOutermost(const Tree& tree, const std::vector<std::uint32_t>& enclosedBy,
                                                       const std::vector<bool>& areTwoSided,
                                                       const std::vector<double>& volumes);

}
