#pragma once

#include <engines/collision/core/TriangleBatch.h>

#include <limits>
#include <optional>

namespace collision
{

/// Surfaces that are as near as this touch. It is far above what rounding does to coordinates in double, and far below
/// what any machine can do.
constexpr double ContactDistance = 1e-7;

struct NearestTriangles
{
    double distance = std::numeric_limits<double>::infinity();
    TriangleIds ids{};
};

/// Where the surfaces are nearest to each other. Whether one body lies inside the other is not asked.
/// @param limit only what is nearer is looked for
/// @param enough ends the search as soon as something is as near as this
[[nodiscard]] std::optional<NearestTriangles> FindNearest(const BodyPair& pair, double limit, double enough);

/// The distance of these two triangles alone, as FindNearest would work it out.
[[nodiscard]] double MeasureDistance(const BodyPair& pair, const TriangleIds& ids);

/// What the surfaces are apart at least: a quick look at the uppermost boxes. 0 when they don't tell.
/// @param enough nothing more exact is needed from there on
[[nodiscard]] double EstimateDistance(const BodyPair& pair, double enough);

/// Whether a piece of one body lies inside the other. It is sure only for bodies whose surfaces don't touch.
[[nodiscard]] bool IsOneInsideOther(const BodyPair& pair);

}
