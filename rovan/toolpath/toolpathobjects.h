#pragma once

#include <rovan/machine/model/vxRovanMachDef.h>

#include <vector>

namespace tpgraphic
{

/// Gives each workpiece a toolpath geometry beside it, unless there is one, also in the magazines. It stands still
/// against the workpiece.
/// @returns those that are new in the main tree, with what carries them
std::vector<rovan::MachineTrees::Placed> AddToolpathObjects(rovan::vxRovanMachDef& machine);

} // namespace tpgraphic
