#pragma once

#include <rovan/shell/core/Core.h>

namespace shell
{

/// How far rotary axes turn from where they stand, in degrees.
using Turns = std::vector<std::pair<misc::vxstring, double>>;

/// Other ways to bring the tip of the tool to a place, with the direction that it has on the part: those that posting
/// finds within the limits of all axes, the nearest first. Only axes of the current operation turn.
/// @param tip where it is to be while the part stands as it does; when that turns, it takes the place along
[[nodiscard]] std::vector<Turns> FindOtherAngles(const Core& core, const misc::vxstring& tool,
                                                 const misc::vxstring& workpiece,
                                                 const cadcam::vxTPoint3d<double>& tip);

} // namespace shell
