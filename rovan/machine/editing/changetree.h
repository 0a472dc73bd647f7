#pragma once

#include <rovan/machine/editing/EditedSimulation.h>

namespace rovan
{

/// See vxRovanMDef::AddNode, but for reading the new record.
void AddNode(EditedSimulation& simulation, const vxRovanMDefNode& parent, vxRovanMDefNode& node);

/// See vxRovanMDef::RemoveNode.
void RemoveNode(EditedSimulation& simulation, const vxRovanMDefNode& node);

} // namespace rovan
