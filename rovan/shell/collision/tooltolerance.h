#pragma once

#include <rovan/settings/vxRovanProximityDetectionParameters.h>
#include <rovan/shell/core/Core.h>

namespace shell
{

/// In the unit that the machine has now. Those that nobody has chosen are in millimetres, whatever it came in.
[[nodiscard]] vxRovanProximityDetectionParameters
ScaleSafetyDistances(const Core& core, const vxRovanProximityDetectionParameters& distances);

/// How deep objects may be in each other before they collide. The settings say so, but a tool that is thinner than
/// twice as much could pass through everything: then it is less, and the user is told.
/// @param isChecked whether collisions are looked for
[[nodiscard]] double
ComputeCollDetToleranceForTools(const Core& core, const vxRovanProximityDetectionParameters& distances, bool isChecked);

} // namespace shell
