#pragma once

#include <rovan/shell/material/StockPieces.h>

namespace shell
{

/// Hands the stock of the operation before over to the current one, within a change of operation. What jaws hold goes
/// with them; else the mountings say what comes from where.
void HandOverStock(Core& core, Equipment& equipment, Clamping& clamping, StockPieces& pieces);

/// See rovan::VerifiedSimulation.
[[nodiscard]] bool WatchHeldParts(const Core& core, Clamping& clamping, const StockPieces& pieces,
                                  const std::function<void()>& executeCuts);

} // namespace shell
