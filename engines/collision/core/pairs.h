#pragma once

#include <engines/collision/core/Body.h>
#include <engines/collision/core/Screw.h>

#include <span>

/// What can be asked of two bodies. The order in which they are given never matters.
namespace collision
{

/// Whether the surfaces touch (they do from 1e-7 on), or a piece of one body lies inside the other.
[[nodiscard]] bool AreTouching(const Body& first, const Pose& firstPose, const Body& second, const Pose& secondPose);

/// The shortest distance between the surfaces, 0 when the bodies touch, and infinity when it is not below the limit.
[[nodiscard]] double GetDistance(const Body& first, const Pose& firstPose, const Body& second, const Pose& secondPose,
                                 double limit);

/// Whether the bodies touch at any moment while both move from time 0 to 1.
/// @param margin bodies that pass as near as this touch, too; an answer may be wrong by 0.0001 towards touching
[[nodiscard]] bool AreTouchingOnTheWay(const Body& first, const Screw& firstMotion, const Body& second,
                                       const Screw& secondMotion, double margin = 0);

/// How many of the depths, in ascending order, the bodies exceed: the shortest push that frees them is longer. It errs
/// towards deeper only, and seldom: where a body can be freed only in a direction that no touching triangle and no axis
/// shows.
[[nodiscard]] std::size_t CountExceededDepths(const Body& first, const Pose& firstPose, const Body& second,
                                              const Pose& secondPose, std::span<const double> depths);

/// Whether the bodies are deeper in each other than this at any moment on the way.
[[nodiscard]] bool AreDeeperOnTheWay(const Body& first, const Screw& firstMotion, const Body& second,
                                     const Screw& secondMotion, double depth, double margin = 0);

}
