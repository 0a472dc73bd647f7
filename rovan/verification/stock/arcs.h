#pragma once

#include <engines/collision/vxRigidFrame.h>

#include <optional>
#include <vector>

namespace rovan
{

/// On which a tool's tip goes counter-clockwise about the axis, and evenly along it.
struct Arc
{
    cadcam::vxTPoint3d<float> centre; ///< anywhere on the axis
    cadcam::vxTPoint3d<float> axis;
};

/// How much further the arc's axis is from one end than from the other; 0 for a true arc.
[[nodiscard]] double GetMismatch(const Arc& arc, const vxRigidFrame& from, const vxRigidFrame& to);

/// What a tool does that ends an arc where it began it.
enum class ClosedArc
{
    Nothing,  ///< it hasn't moved
    FullTurn, ///< once round, leaning the same way all the time
    Swing     ///< once round, with the tool turning along
};

/// Divides an arc so that the tool turns less than half about between one place and the next: then there is only one
/// way to turn evenly.
/// @returns the places after the first one; nothing when the arc doesn't lead from one of these places to the other
[[nodiscard]] std::optional<std::vector<vxRigidFrame>> DivideArc(const Arc& arc, const vxRigidFrame& from,
                                                                 const vxRigidFrame& to, ClosedArc closed);

} // namespace rovan
