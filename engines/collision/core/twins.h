#pragma once

#include <engines/collision/core/hashes.h>
#include <engines/collision/core/rims.h>

#include <array>
#include <cstdint>
#include <span>
#include <vector>

namespace collision
{

/// Triangles in the same place, of which one faces one way, and one the other. Solids that were drawn from both sides
/// consist of these, and so do the walls between others.
struct Twins
{
    std::array<std::uint32_t, 2> triangles{};
    std::uint32_t count = 1; ///< of such pairs in this place
};

/// What hangs together by edges at which nothing else ends.
struct TwinSheet
{
    std::vector<Twins> twins; ///< all first ones face the same way
    std::vector<Rim> rims;    ///< of these, where other sheets end or none
    std::uint32_t group = 0;  ///< the same for all that have edges in common, unless it is closed by itself
    bool hasTwoSides = true;
    std::uint32_t earlier = 0; ///< first ones that come before the second in the mesh: most likely they were drawn so
};

/// @param corners of all triangles
/// @param pieceOf the piece of each triangle. Those of different ones are no twins.
[[nodiscard]] std::vector<Twins> FindTwins(std::span<const Corners> corners, std::span<const std::uint32_t> pieceOf,
                                           std::size_t pointCount);

[[nodiscard]] std::vector<TwinSheet> FindTwinSheets(std::vector<Twins> twins, std::span<const Corners> corners,
                                                    std::span<const cadcam::vxTPoint3d<float>> points);

}
