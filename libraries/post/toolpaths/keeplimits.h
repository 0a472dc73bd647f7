#pragma once

#include <post/builders/PoseSolver.h>

namespace post
{

/// Brings rotary axes within their limits by whole turns: all steps alike where that is enough, otherwise, when the
/// parameters allow it, by turning an axis back on the way, with the tool drawn back.
/// @returns whether all steps keep the limits of the rotary axes now, or these don't count
[[nodiscard]] ROVAN_API bool KeepRotaryLimits(PostedSteps& steps, const PoseSolver& solver);

/// @throws vxPostException LimitsExceeded when a step leaves the limits that count, with the furthest that any step
/// goes beyond each of them; UnknownMachineLimits
ROVAN_API void CheckLimits(const PostedSteps& steps, const PoseSolver& solver);

} // namespace post
