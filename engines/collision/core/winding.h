#pragma once

#include <engines/collision/core/Tree.h>

#include <cstdint>
#include <functional>
#include <span>
#include <vector>

/// Inside or outside.
///
/// A ray from the point leaves each closed piece as often as it enters it, unless it starts within. Where it passes
/// exactly through an edge or a corner, each triangle decides by the same sums whether it is hit, so that none counts
/// twice and none is left out.
namespace collision
{

/// Whether the point lies inside a closed piece, and not in a cavity.
[[nodiscard]] bool IsInside(const Tree& tree, const Vector& point);

struct PiecesAround
{
    std::vector<std::uint32_t> enclosing;
    std::vector<std::uint32_t> touching; ///< the point lies on their surface
};

/// The closed pieces around a point of another piece.
/// @param enclosedBy the piece that each triangle bounds
[[nodiscard]] PiecesAround FindPiecesAround(const Tree& tree, const std::vector<std::uint32_t>& enclosedBy,
                                            std::uint32_t ownPiece, const Vector& point);

/// Whether no other closed piece comes near this one: then all of it lies on the same side of each.
/// @param triangles of one piece
[[nodiscard]] bool IsAlone(const Tree& tree, const std::vector<std::uint32_t>& enclosedBy,
                           std::span<const std::uint32_t> triangles);

/// Places on a triangle at both sides of where others pass right through it.
/// @param counts which others do
[[nodiscard]] std::vector<Vector> FindSidesOfCrossings(const Tree& tree, std::uint32_t triangle,
                                                       const std::function<bool(std::uint32_t)>& counts);

/// Where a ray passes through a triangle.
struct Passage
{
    std::uint32_t triangle;
    int crossing; ///< 1 when it leaves through the triangle, -1 when it enters
    bool isHere;  ///< the ray starts on this triangle
};

/// All that a ray passes which starts in the middle of a triangle, the triangle itself among them.
/// @param tolerance what lies as near to the start as this is here
[[nodiscard]] std::vector<Passage> FindPassages(const Tree& tree, std::uint32_t triangle, double tolerance);

}
