#pragma once

#include <rovan/shell/core/Core.h>

#include <engines/collision/core/sharedbody.h>

namespace shell
{

/// Which objects a name in a collision group means: what is mounted at that place, with all that it carries, or else
/// the object itself.
[[nodiscard]] std::vector<misc::vxstring> GetMeantObjects(const rovan::vxRovanMachDef& machine,
                                                          const misc::vxstring& name);

/// Prepares the shapes of all objects in collision groups for their checks, on all cores. As long as somebody has the
/// result, the checker is given them in no time. What is being checked already isn't prepared again.
[[nodiscard]] std::vector<std::shared_ptr<const collision::Body>> PrepareCheckedShapes(const Core& core);

} // namespace shell
