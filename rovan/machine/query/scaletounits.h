#pragma once

#include <rovan/machine/model/vxRovanMachDef.h>

namespace rovan::vxRovanMachDefHelper
{

/// Turns a machine to other units. What comes with the job (workpiece, stocks, fixtures, tail stocks, tools and
/// toolpaths) keeps its numbers: hosts supply it in the units of their programme. Objects get their new places when the
/// machine is next posed.
ROVAN_API void ScaleToUnits(vxRovanMachDef& definition, measures::vxMeasurable::Units units);

} // namespace rovan::vxRovanMachDefHelper
