#pragma once

#include <rovan/verification/VerifiedStock.h>
#include <rovan/verification/stock/UncutStock.h>

#include <engines/verifier/vxRovanVerifier.h>

namespace rovan
{

/// What a verifier is told of its job before it cuts.

/// How near the parts of a tool may come to the stock.
void TellSafetyDistances(const VerifiedSimulation& simulation, vxRovanVerifier& verifier);

/// Gives it the uncut stock, with room around it when the programme adds material. A saved one counts as uncut, too:
/// the moves of its job aren't those of this one.
void TellStock(VerifiedSimulation& simulation, const TargetGroup& group, const UncutStock& stock,
               vxRovanVerifier& verifier);

/// Gives it the stock of a file. One that was saved in another unit no longer tells which move has left which place.
/// @returns its shape
/// @throws what the verifier throws, also for one that has no sound shape; the old stock stays then
[[nodiscard]] TargetGroup::Mesh TakeSavedStock(const misc::vxstring& file, measures::vxMeasurable::Units units,
                                               vxRovanVerifier& verifier);

/// What the stock is to become, and how exactly.
/// @returns false when there is no such part, or when it isn't closed, of which the user hears
[[nodiscard]] bool TellTarget(VerifiedSimulation& simulation, const TargetGroup& group, vxRovanVerifier& verifier);

/// How far the colours reach that show deviations.
void TellDeviationColors(const VerifiedSimulation& simulation, vxRovanVerifier& verifier);

/// Where the stock stands while its spindle is at 0. Tools that cut a turning stock are seen from there: which way the
/// spindle has turned makes no difference to them.
[[nodiscard]] mkdKinematicObject::Matrix GetPlaceOnSpindle(VerifiedSimulation& simulation,
                                                           const mkdStockGeometry& stock);

/// About which a stock turns, in its coordinates: a line along one of them.
struct TurningAxis
{
    VerifiedStock::Axis axis;
    VerifiedStock::Point centre; ///< any point of the line
    float miss;                  ///< how far the true axis runs from the line, at most
};

/// @param uncut the box of the stock; may be empty
/// @returns the nearest axis that turns it; nothing for a stock that can't turn
[[nodiscard]] std::optional<TurningAxis> FindTurningAxis(VerifiedSimulation& simulation, const mkdStockGeometry& stock,
                                                         const VerifiedStock::Box& uncut);

} // namespace rovan
