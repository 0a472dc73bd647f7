#pragma once

#include <rovan/machine/model/mkdHeldTool.h>
#include <rovan/verification/VerifiedSimulation.h>
#include <rovan/verification/stock/arcs.h>

class vxArcAttribute;

namespace rovan
{

/// What moves say of their arcs.

/// The arc in the coordinates of the stock.
[[nodiscard]] Arc GetPostedArc(VerifiedSimulation& simulation, const mkdStockGeometry& stock, const mkdHeldTool& tool,
                               const vxArcAttribute& attribute);

/// What it means when the tool ends where it began, in the current move of the programme.
/// @param isWithinArc whether the step before ended a piece of the same arc
[[nodiscard]] ClosedArc GetPostedClosure(VerifiedSimulation& simulation, bool isWithinArc);

/// The same in a move of the host, for the axes of the current operation.
[[nodiscard]] ClosedArc GetHostClosure(VerifiedSimulation& simulation, const opCollection::vxRovanCoreMove& start,
                                       const opCollection::vxRovanCoreMove& end);

} // namespace rovan
