#pragma once

#include <post/toolpaths/sourcemoves.h>

#include <post/builders/PoseSolver.h>

#include <span>

namespace post
{

/// Spreads the turn of a rotary axis over the moves whose tool lies along it, and where it may stand anywhere, so that
/// it doesn't turn at once. Does what the parameters say about poles; a turn that is left is made where the tool leaves
/// the pole, with its tip at rest on the part.
/// @param arcs along which no axis is to turn
ROVAN_API void SmoothPoles(PostedSteps& steps, const PoseSolver& solver, std::span<const SourceArc> arcs = {});

} // namespace post
