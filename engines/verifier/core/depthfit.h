#pragma once

#include <cadcam/values/vxTPoint3d.h>

#include <array>
#include <optional>

namespace verifier
{

/// The surface within a cell of the lattice, in cells from its first corner.
struct DepthFit
{
    cadcam::vxTPoint3d<float> place;  ///< within the cell
    cadcam::vxTPoint3d<float> normal; ///< of length 1, out of the material
};

/// Where it lies as far as the depths of the corners tell: to a few hundredths of a cell.
/// @param depths in cells, cut off as those of a Block
/// @param leastCosine between the surface's normals and the one in their middle
/// @returns nothing where they differ more, as at an edge, or where two surfaces are near
[[nodiscard]] std::optional<DepthFit> FitToDepths(const std::array<float, 8>& depths, float leastCosine) noexcept;

}
