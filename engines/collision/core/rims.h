#pragma once

#include <engines/collision/core/Pose.h>

#include <vector>

namespace collision
{

/// An edge that is passed more often one way than the other.
struct Rim
{
    Vector from;
    Vector to;
    int passes; ///< so much more often this way; below 0 for the other way
};

/// Whether triangles enclose a space though their edges don't match: where one long edge meets several short ones, and
/// where corners that should be the same differ by rounding. All must face the same way.
/// @param rims all that the triangles have
[[nodiscard]] bool AreTight(std::vector<Rim> rims);

}
