#pragma once

#include <rovan/machine/editing/EditedSimulation.h>

namespace rovan
{

/// See vxRovanMDef::SetNodeData. Whatever can't be done is raised before anything changes.
/// @returns whether what the record names has got the new name
bool ApplyNode(EditedSimulation& simulation, const vxRovanMDefNode& node);

} // namespace rovan
