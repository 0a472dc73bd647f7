#pragma once

#include <rovan/shell/material/StockTransfer.h>

namespace shell
{

/// Hands the stock of the operation before over to the current one, within a change of operation.
void HandOverStock(Core& core, Motion& motion, Equipment& equipment, Clamping& clamping, StockTransfer& transfer);

} // namespace shell
