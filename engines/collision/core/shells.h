#pragma once

#include <engines/collision/core/Triangle.h>
#include <engines/collision/core/hashes.h>

#include <cadcam/mesh/vxTMesh.h>

#include <cstdint>
#include <vector>

/// Finds the solids in a mesh, which is no more than a list of triangles.
///
/// Triangles are a closed shell when each edge is passed as often one way as the other: then every point is either
/// inside or outside, whatever else is wrong with them. Files hold one solid after the other, so what comes in a row is
/// a shell as soon as it is closed. Where the triangles stand in another order, the shells are others, but closed all
/// the same.
///
/// What is never closed is mended (mending.h) and looked at again. Which shells are solids, and which are cavities, is
/// told by FindSides (cavities.h).
namespace collision
{

constexpr double FileRounding = 2e-6; ///< of the greatest coordinate: files often hold six digits

struct Shells
{
    static constexpr std::uint32_t None = ~std::uint32_t{0};

    std::vector<std::uint32_t> shellOf;            ///< for each triangle and then each patch, or None
    std::uint32_t count = 0;                       ///< some may have no triangles
    std::vector<cadcam::vxTPoint3d<float>> points; ///< one of all that hangs together, be it several shells
    std::vector<std::uint32_t> turned;             ///< triangles that face another way than their neighbours
    std::vector<Triangle> patches;                 ///< over holes
    bool areAllSound = true;                       ///< nothing had to be mended, and nothing is open
    bool isOpen = false;                           ///< in places that are too large to be mistakes
};

[[nodiscard]] Shells FindShells(const cadcam::vxTMesh<float>& mesh);

}
