#pragma once

#include <rovan/machine/model/vxRovanMachDef.h>
#include <rovan/operations/input/vxRovanCADCAMInputOperation.h>

/// Adds a warning for each rotary axis that moves while it carries a stock that a spindle turns.
/// @param operation with its moves, mountings and stocks
void WarnOfTurningStocks(vxRovanCADCAMInputOperation& operation, const rovan::vxRovanMachDef& definition);
