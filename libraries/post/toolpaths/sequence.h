#pragma once

#include <post/toolpaths/sourcemoves.h>

#include <post/builders/PoseSolver.h>

namespace post
{

/// Posts one move after the other: chooses between the two ways in which the rotary axes give each tool its direction,
/// and inserts what keeps the tool on its path. All angles lie in the turn that the limits of their axis name; whole
/// turns come later.
/// @throws vxPostException LimitsExceeded for a start that the machine can't reach within the limits that count, and
/// as PoseSolver::Solve and InterpolateMovePair do
[[nodiscard]] ROVAN_API PostedSteps PostInOrder(const SourceMoves& sources, const PoseSolver& solver);

} // namespace post
