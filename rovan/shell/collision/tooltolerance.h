#pragma once

#include <rovan/settings/vxRovanProximityDetectionParameters.h>
#include <rovan/shell/core/Core.h>

#include <misc/messages/vxWarningMessage.h>

#include <optional>

namespace shell
{

/// The distances have the unit that the machine has now. Those that nobody has chosen are in millimetres, whatever it
/// came in.
[[nodiscard]] vxRovanProximityDetectionParameters
ScaleSafetyDistances(const Core& core, const vxRovanProximityDetectionParameters& distances);

struct ToolTolerance
{
    double tolerance = 0;
    std::optional<misc::vxWarningMessage> warning = {}; ///< for the user, once the tolerance is in use
};

/// How deep objects may be in each other before they collide. The settings say so, but a tool that is thinner than
/// twice as much could pass through everything: then it is less, and the user has to be told.
/// @param isChecked whether collisions are looked for
[[nodiscard]] ToolTolerance
ComputeCollDetToleranceForTools(const Core& core, const vxRovanProximityDetectionParameters& distances, bool isChecked);

} // namespace shell
