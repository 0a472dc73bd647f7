#pragma once

#include <rovan/machine/model/vxRovanMachDef.h>

#include <set>

namespace rovan::vxRovanMachDefHelper
{

/// Turns a machine to other units. What comes with the job keeps its numbers, since hosts supply it in the units of
/// their programme: workpieces, stocks, fixtures, tail stocks, tools and toolpaths. Objects get their new places when
/// the machine is next posed.
ROVAN_API void ScaleToUnits(vxRovanMachDef& definition, measures::vxMeasurable::Units units);

/// Workpieces, stocks, fixtures and tail stocks that show the shape from the machine's file, but have kept its numbers
/// in other units. Each once.
[[nodiscard]] ROVAN_API std::set<misc::vxstring> FindPartsWithKeptNumbers(const vxRovanMachDef& definition);

} // namespace rovan::vxRovanMachDefHelper
