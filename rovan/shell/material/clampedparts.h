#pragma once

#include <rovan/machine/model/vxRovanMachDef.h>
#include <rovan/shell/core/Programme.h>

namespace shell
{

/// What is clamped with a part: the part itself, and the workpieces that stand on the same carrier, reach into it and
/// lie on the line about which it turns.
/// @param holders all that holds them
[[nodiscard]] std::vector<ClampedObject> FindClampedParts(const rovan::vxRovanMachDef& machine,
                                                          const misc::vxstring& part,
                                                          const std::vector<misc::vxstring>& holders);

} // namespace shell
