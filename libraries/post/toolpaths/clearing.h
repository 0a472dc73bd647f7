#pragma once

#include <post/builders/PoseSolver.h>
#include <post/toolpaths/PartExtent.h>

#include <array>
#include <functional>

namespace post
{

/// Two steps between which rotary axes turn with the tool drawn back.
using TurnInAir = std::array<PostedStep, 2>;

/// Whether the tool points elsewhere on the way than at its ends. Otherwise axes turn about the tool itself.
[[nodiscard]] ROVAN_API bool SwingsTool(const TurnInAir& turn, const PoseSolver& solver);

/// Whether the tool and all that holds it pass far from the part while the axes turn. False where that can't be told.
[[nodiscard]] ROVAN_API bool PassesPart(const TurnInAir& turn, const PartExtent& part, const PoseSolver& solver);

/// The same for a tool that is drawn back. Also true where the parameters don't ask for that, and in a hollow, where
/// nothing is known of the room.
[[nodiscard]] ROVAN_API bool StaysClear(const TurnInAir& turn, const PartExtent& part, const PoseSolver& solver);

/// Draws the tool back as far as the parameters say, and where it would pass through the part then, further. Where the
/// machine can't do that, or the way would still pass through the part, slides take the tool round it, no further than
/// they have to.
/// @param make gives the turn with so many times the distance of the parameters
/// @param start where the tool still is on the part
/// @returns the two steps of the turn, and between them others if the tool goes round the part. After whole turns it
/// goes back in the same way, so that they are in the middle
/// @throws vxPostException NoRewinding where the machine has no room to turn
[[nodiscard]] ROVAN_API PostedSteps KeepClear(const std::function<TurnInAir(double)>& make, const PostedStep& start,
                                              const PartExtent& part, const PoseSolver& solver);

/// Has steps tell where holder or spindle may touch the part, or nothing is known of their room.
ROVAN_API void MarkCloseTurns(PostedSteps& steps, const PoseSolver& solver);

} // namespace post
