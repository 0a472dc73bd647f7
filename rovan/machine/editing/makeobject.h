#pragma once

#include <rovan/machine/editing/EditedSimulation.h>

namespace rovan
{

/// The new object that the record describes. It belongs to no machine yet.
/// @param node gets what all new parts of its kind have
/// @throws misc::vxException for what no machine can have; see nodevalues.h
[[nodiscard]] vxRovanMachDef::Object MakeObject(vxRovanMDefNode& node, const EditedSimulation::Defaults& defaults);

} // namespace rovan
