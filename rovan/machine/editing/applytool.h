#pragma once

#include <rovan/machine/editing/EditedSimulation.h>
#include <rovan/machine/model/mkdHeldTool.h>

#include <functional>

namespace rovan
{

/// How a held tool and its parts look from now on, as a record of the tool or of a part says.
/// @param current the record as it is read now
/// @returns what has to be done, which can't fail
/// @throws misc::vxRangeException<float> see ApplySurfaceChanges
[[nodiscard]] std::function<void()> PrepareToolChange(mkdHeldTool& tool, const vxRovanMDefNode& node,
                                                      const vxRovanMDefNode& current);

} // namespace rovan
