#pragma once

#include <rovan/machine/model/vxRovanMachDef.h>

namespace rovan::vxRovanMachDefHelper
{

/// Turns a machine to other units. What comes with the job keeps its numbers, since hosts supply it in the units of
/// their programme: workpieces, stocks, tools and toolpaths, and the shapes that it has given to fixtures and tail
/// stocks. Objects get their new places when the machine is next posed.
/// @param hasHostFixtures whether the files of fixtures and tail stocks, too, are the host's: see
/// vxV2XMLReader::Options::meshFolder
ROVAN_API void ScaleToUnits(vxRovanMachDef& definition, measures::vxMeasurable::Units units,
                            bool hasHostFixtures = false);

} // namespace rovan::vxRovanMachDefHelper
