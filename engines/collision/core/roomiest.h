#pragma once

#include <engines/collision/core/Pose.h>

#include <optional>
#include <span>

namespace collision
{

/// What lies on one side of a plane: inwards · x is at least the offset.
struct HalfSpace
{
    Vector inwards; ///< with the length 1
    double offset = 0;
};

/// The largest ball that has room in all of them, or one of this radius.
/// @param within the centre may be as far from that of this ball as its radius, along each axis
/// @returns nothing when they have nothing in common there
[[nodiscard]] std::optional<Ball> FindRoomiest(std::span<const HalfSpace> spaces, const Ball& within, double radius);

}
