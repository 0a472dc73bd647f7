#pragma once

#include <rovan/machine/model/MachineTrees.h>

namespace rovan
{

/// What has been mounted directly on an object of the main tree: on an adapter all that stands there, elsewhere what a
/// magazine holds, too. The rest belongs to the machine.
[[nodiscard]] ROVAN_API std::vector<MachineTrees::Object> GetMountedObjects(const MachineTrees& machine,
                                                                            const misc::vxstring& name);

/// The same for one magazine. Empty also when the main tree has no object of the name.
[[nodiscard]] ROVAN_API std::vector<MachineTrees::Object>
GetMountedObjects(const MachineTrees& machine, const misc::vxstring& name, const misc::vxstring& magazineName);

} // namespace rovan
