#pragma once

#include <engines/collision/core/Tree.h>

#include <cstdint>
#include <vector>

/// Inside or outside.
///
/// A ray from the point leaves each closed shell as often as it enters it, unless it starts within. Where it passes
/// exactly through an edge or a corner, each triangle decides by the same sums whether it is hit, so that none counts
/// twice and none is left out.
namespace collision
{

/// Whether the point lies inside a solid, and not in a cavity.
[[nodiscard]] bool IsInside(const Tree& tree, const Vector& point);

/// Whether the point lies in what the shells of one side enclose together, or on their surface.
/// @param shellOf the shell of each triangle, or Shells::None
/// @param sides of all shells
[[nodiscard]] bool AreAround(const Tree& tree, const std::vector<std::uint32_t>& shellOf,
                             const std::vector<std::int8_t>& sides, std::int8_t side, const Vector& point);

}
