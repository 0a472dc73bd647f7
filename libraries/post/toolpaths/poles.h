#pragma once

#include <post/builders/PoseSolver.h>

namespace post
{

/// Spreads the turn of a rotary axis over the moves whose tool lies along it, and where it may stand anywhere, so that
/// it doesn't turn at once. Does what the parameters say about poles.
ROVAN_API void SmoothPoles(PostedSteps& steps, const PoseSolver& solver);

} // namespace post
