#pragma once

#include <rovan/machine/model/mkdStockGeometry.h>
#include <rovan/verification/VerifiedSimulation.h>
#include <rovan/verification/stock/StockTools.h>

namespace rovan
{

/// Where the stock sees the tool at the start of the current move, at its end, and at the ends of the next ones in the
/// operation: to the last bit, unless something but the programme moves the machine. That isn't moved meanwhile.
/// @param count so many places at most
/// @returns nothing where the machine has a wire
[[nodiscard]] std::vector<vxRigidFrame> ForeseeWay(VerifiedSimulation& simulation, const StockTool& tool,
                                                   const mkdStockGeometry& stock, std::size_t count);

} // namespace rovan
