#pragma once

#include <cadcam/values/vxTPoint3d.h>

#include <optional>

/// How far a tool is turned about its own axis: tilt it upright by the shortest way, and look where its side points.
/// Angles are in radians, counter-clockwise from the x axis.
namespace cadcam
{

/// Empty for a side direction without a length; otherwise in (-pi, pi].
/// @param sideDirection at a right angle to the tool axis; both of length 1
/// @throws misc::vxException when they aren't that
[[nodiscard]] ROVAN_API std::optional<double> SideAngle(const vxTPoint3d<double>& toolAxis,
                                                        const vxTPoint3d<double>& sideDirection);

/// The side direction for such an angle.
/// @throws misc::vxException for a tool axis that has not the length 1, or an angle beyond half a turn
[[nodiscard]] ROVAN_API vxTPoint3d<double> SideVector(const vxTPoint3d<double>& toolAxis, double sideAngle);

} // namespace cadcam
