#pragma once

#include <engines/collision/core/Tree.h>

#include <cstdint>
#include <vector>

namespace collision
{

/// Where the inside of each closed shell lies: 1 behind its triangles, -1 before them.
///
/// A shell is a solid, whichever way it faces. But one that lies in the material of larger solids and faces the other
/// way is a cavity.
/// @param shellOf the shell of each triangle of the tree, or Shells::None
[[nodiscard]] std::vector<std::int8_t> FindSides(const Tree& tree, const std::vector<std::uint32_t>& shellOf,
                                                 std::uint32_t shellCount);

}
