#pragma once

#include <engines/collision/core/Tree.h>
#include <engines/collision/core/twins.h>

/// Solids that were drawn from both sides.
///
/// Their triangles face both ways, so nothing but their surroundings tells where the inside is: it lies where a ray has
/// still to pass an odd number of their walls. The walls between other solids look just the same, but have these on
/// both sides.
namespace collision
{

struct TwoSidedFindings
{
    /// One triangle for each place that is neither a wall between solids nor bounds one.
    std::vector<std::uint32_t> open;
    /// Whether some triangles may bound solids that overlap, or solids that only touch.
    bool isUnclear = false;
};

/// @param sheets with the numbers of triangles in the tree
/// @param innerSides of all triangles of the tree, as far as other solids bound them. Those of the sheets are changed.
[[nodiscard]] TwoSidedFindings EncloseTwoSided(const Tree& tree, std::vector<TwinSheet> sheets,
                                               std::vector<std::int8_t>& innerSides);

}
