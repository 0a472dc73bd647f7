#pragma once

#include <rovan/machine/model/vxRovanMachDef.h>

namespace rovan::vxRovanMachDefHelper
{

/// The machine as it is without the programme that is loaded: nothing that this has mounted, and each part with its own
/// shape and look. The copy has its own objects.
[[nodiscard]] ROVAN_API misc::vxAutoPointer<vxRovanMachDef> CopyWithoutJob(const vxRovanMachDef& definition,
                                                                           measures::vxMeasurable::Units units);

} // namespace rovan::vxRovanMachDefHelper
