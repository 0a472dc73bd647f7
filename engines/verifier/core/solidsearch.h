#pragma once

#include <engines/collision/core/Tree.h>

namespace verifier
{

using Vector = cadcam::vxTPoint3d<double>;

/// It may be a single point.
struct Chord
{
    Vector start;
    Vector end;
};

struct NearestTriangle
{
    double distance;  ///< only what is nearer than that is looked for
    Vector direction; ///< from the chord to the surface
};

/// Finds where the surface of a solid is nearest to a chord.
/// @returns whether it has found anything nearer
bool SearchNearest(const collision::Tree& tree, const Chord& chord, NearestTriangle& nearest);

}
