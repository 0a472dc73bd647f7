#pragma once

#include <rovan/verification/VerifiedStock.h>
#include <rovan/verification/stock/UncutStock.h>

#include <engines/verifier/vxRovanVerifier.h>

namespace rovan
{

/// What a verifier is told of its job before it cuts.

/// How near the parts of a tool may come to the stock.
void TellSafetyDistances(const VerifiedSimulation& simulation, vxRovanVerifier& verifier);

/// Gives it the uncut stock, with room around it when the programme adds material.
void TellStock(const VerifiedSimulation& simulation, const TargetGroup& group, const UncutStock& stock,
               vxRovanVerifier& verifier);

/// What the stock is to become, and how exactly.
/// @returns false when there is no such part, or when it isn't closed, of which the user hears
[[nodiscard]] bool TellTarget(VerifiedSimulation& simulation, const TargetGroup& group, vxRovanVerifier& verifier);

/// How far the colours reach that show deviations.
void TellDeviationColors(const VerifiedSimulation& simulation, vxRovanVerifier& verifier);

/// The coordinate of the stock along which the nearest axis lies that turns it; nothing for a stock that can't turn.
[[nodiscard]] std::optional<VerifiedStock::Axis> FindTurningAxis(VerifiedSimulation& simulation,
                                                                 const mkdStockGeometry& stock);

} // namespace rovan
