#pragma once

#include <rovan/verification/VerifiedSimulation.h>
#include <rovan/verification/stock/StockTools.h>

namespace rovan
{

/// Cuts go straight from pose to pose, but where an axis turns, the tools go round. Notes as many places on the way
/// that the cuts between them stay near it, for the cut to the end of the move. The machine stands there, before and
/// after.
/// @param move a whole one, or a part of it; not the first of its operation
/// @param from how much of the move has been cut already
/// @param tolerance how far cuts may stray, above 0
void NoteTurns(VerifiedSimulation& simulation, const opCollection::vxRovanCoreMove& move, double from,
               const mkdKinematicObject& stock, float tolerance, StockTools& tools);

} // namespace rovan
