#pragma once

#include <engines/collision/core/Tree.h>

#include <array>

namespace verifier
{

using Vector = cadcam::vxTPoint3d<double>;

/// A flat patch, by its corners: 0 and 3 lie opposite each other. It may be a line or a single point.
using PatchCorners = std::array<Vector, 4>;

struct NearestTriangle
{
    double distance;  ///< only what is nearer than that is looked for
    Vector direction; ///< from the patch to the surface
};

/// Finds where the surface of a solid is nearest to a patch.
/// @returns whether it has found anything nearer
bool SearchNearest(const collision::Tree& tree, const PatchCorners& corners, NearestTriangle& nearest);

/// What lies at least between the patch and the box around the solid, which must have triangles.
[[nodiscard]] double GetGapToBox(const collision::Tree& tree, const PatchCorners& corners);

}
