#pragma once

#include <engines/collision/core/Tree.h>

/// Inside or outside.
///
/// A ray from the point leaves each closed piece as often as it enters it, unless it starts within. Where it passes
/// exactly through an edge or a corner, each triangle decides by the same sums whether it is hit, so that none counts
/// twice and none is left out.
namespace collision
{

/// Whether the point lies inside a closed piece, and not in a cavity.
[[nodiscard]] bool IsInside(const Tree& tree, const Vector& point);

/// The closed pieces around a point of another piece.
/// @param enclosedBy the piece that each triangle bounds
[[nodiscard]] std::vector<std::uint32_t> FindPiecesAround(const Tree& tree,
                                                          const std::vector<std::uint32_t>& enclosedBy,
                                                          std::uint32_t ownPiece, const Vector& point);

}
