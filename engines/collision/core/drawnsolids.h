#pragma once

#include <engines/collision/core/Triangle.h>
#include <engines/collision/core/hashes.h>

#include <cstdint>
#include <span>
#include <vector>

/// Solids by the order in which a mesh was drawn.
///
/// Whatever solids share, files mostly hold them one after the other. So triangles that come in a row are a solid as
/// soon as each of their edges belongs to an even number of them. Sums of hashes tell that: they are the same before
/// and after. Solids that are open stay behind, and those after them are found all the same.
namespace collision
{

struct DrawnSolids
{
    static constexpr std::uint32_t None = ~std::uint32_t{0};

    std::vector<std::uint32_t> solidOf; ///< for each member, or None for those that are left
    std::vector<bool> isCopy;           ///< for each member: drawn again, from the same side or the other one
    std::vector<bool> isTwoSided;       ///< for each solid: drawn again from the other side
    bool isUnclear = false;             ///< it may be chance that these were found
};

/// @param members triangles that hang together, in the order of the mesh. All have three corners.
/// @param corners of all triangles
[[nodiscard]] DrawnSolids FindDrawnSolids(std::span<const std::uint32_t> members, std::span<const Corners> corners,
                                          std::span<const cadcam::vxTPoint3d<float>> points);

}
