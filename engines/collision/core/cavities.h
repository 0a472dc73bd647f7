#pragma once

#include <engines/collision/core/Tree.h>

#include <cstdint>
#include <vector>

namespace collision
{

/// Which pieces bound cavities: what lies wholly in the material of a solid and faces the other way. All others are
/// solids, whichever way they face.
/// @param enclosedBy the piece that each triangle of the tree bounds
/// @param areTwoSided pieces that were drawn from both sides. Solids and their cavities are of the same kind.
/// @param volumes below 0 for pieces whose triangles face inwards
[[nodiscard]] std::vector<bool> FindCavities(const Tree& tree, const std::vector<std::uint32_t>& enclosedBy,
                                             const std::vector<bool>& areTwoSided, const std::vector<double>& volumes);

}
