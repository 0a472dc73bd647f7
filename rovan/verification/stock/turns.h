#pragma once

#include <rovan/verification/VerifiedSimulation.h>
#include <rovan/verification/stock/StockTools.h>

#include <functional>

namespace rovan
{

/// Cuts go straight from pose to pose, but where an axis turns, the tools go round. Notes as many places on the way
/// that the cuts between them stay near it, for the cut to its end. The machine stands there, before and after.
/// @param previous, next between which the way lies, in the same operation
/// @param end the next move, or a part of it
/// @param from how much of the next move has been cut already
/// @param findStock where cuts see the stock now: see GetPlaceOnSpindle
/// @param isTurning the stock's spindle runs, so that its own angle doesn't matter
/// @param tolerance how far cuts may stray, above 0
void NoteTurns(VerifiedSimulation& simulation, const opCollection::MovePlace& previous,
               const opCollection::MovePlace& next, const opCollection::vxRovanCoreMove& end, double from,
               const std::function<mkdKinematicObject::Matrix()>& findStock, bool isTurning, float tolerance,
               StockTools& tools);

} // namespace rovan
