#pragma once

#include <rovan/machine/model/mkdHeldTool.h>
#include <rovan/verification/VerifiedSimulation.h>
#include <rovan/verification/stock/arcs.h>

class vxArcAttribute;

namespace rovan
{

/// What the current move of a programme says of its arc.

/// The arc in the coordinates of the stock.
[[nodiscard]] Arc GetPostedArc(VerifiedSimulation& simulation, const mkdStockGeometry& stock, const mkdHeldTool& tool,
                               const vxArcAttribute& attribute);

/// What it means when the tool ends where it began.
/// @param isWithinArc whether the step before ended a piece of the same arc
[[nodiscard]] ClosedArc GetPostedClosure(VerifiedSimulation& simulation, bool isWithinArc);

} // namespace rovan
