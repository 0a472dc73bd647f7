#pragma once

#include <engines/collision/core/Triangle.h>

#include <span>

namespace collision
{

/// Whether triangles enclose a space though their edges don't match: where one long edge meets several short ones, and
/// where corners that should be the same differ by rounding. All must face the same way.
[[nodiscard]] bool AreTight(std::span<const Triangle> triangles);

}
