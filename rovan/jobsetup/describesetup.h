#pragma once

#include <rovan/machine/model/vxRovanMachDef.h>
#include <rovan/operations/store/vxRovanToolData.h>

#include <engines/jobsetup/JobSetup.h>

#include <vector>

namespace rovan
{

/// What a machine carries, and the tools that a job needs, as a set-up for the machinist. Axes are taken to stand at
/// their initial values; the machine itself isn't moved.
///
/// Each stock has a station, and so has each holder for which there is a tool. Several tools for one holder are listed
/// in the order of their use.
/// @param fileName of the machine definition
/// @param tools in the order of their use; each may come several times
[[nodiscard]] misc::vxAutoPointer<vxJobSetup::JobSetup>
DescribeSetup(const vxRovanMachDef& machine, const misc::vxstring& fileName, const std::vector<vxRovanToolData>& tools);

} // namespace rovan
