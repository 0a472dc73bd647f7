#pragma once

#include <rovan/machine/editing/EditedSimulation.h>

#include <mmedia/values/vxAppearance.h>

namespace rovan
{

/// See vxRovanMDef::GetNodeData.
void ReadNode(const EditedSimulation& simulation, vxRovanMDefNode& node);

/// How transparent something is in the picture, from 0 to 1, given how its object is shown.
[[nodiscard]] float GetShownTransparency(const mmedia::vxAppearance& current, const mmedia::vxAppearance& initial,
                                         EditedSimulation::VisibilityState state);

} // namespace rovan
