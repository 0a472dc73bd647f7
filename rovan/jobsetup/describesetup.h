#pragma once

#include <engines/jobsetup/JobSetup.h>

class vxRovanShell;

namespace rovan
{

/// What a machine carries, and the tools that its job needs, as a set-up for the machinist. Axes are taken to stand at
/// their initial values; the machine itself isn't moved.
///
/// Each stock has a station, and so has each holder for which there is a tool. Several tools for one holder are listed
/// in the order of their use. What later operations mount comes behind that, but for stocks that only change their
/// place.
/// @param shell stands at the start of its job, or has none
[[nodiscard]] misc::vxAutoPointer<vxJobSetup::JobSetup> DescribeSetup(const vxRovanShell& shell);

} // namespace rovan
