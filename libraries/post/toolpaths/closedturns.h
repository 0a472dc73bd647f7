#pragma once

#include <post/builders/PoseSolver.h>

/// Angles that machines need more exactly than toolpaths tell directions.
///
/// Some machines say that a rotary axis goes from 0 to 359.999, and mean all the way round. Posting takes them at that;
/// the angles in the gap, which are nearer to a limit than a tool's direction has to be exact, become that limit.
namespace post
{

/// For planning a toolpath: with the gaps closed, and without angle modes that change nothing within the limits.
/// @returns nothing where that is the same
[[nodiscard]] ROVAN_API misc::vxAutoPointer<const PoseSolver> CloseTurns(const PoseSolver& solver);

/// Takes the steps out of the gaps, with the tip of the tool where it is.
/// @param solver with the limits as they are
ROVAN_API void LeaveGaps(PostedSteps& steps, const PoseSolver& solver);

} // namespace post
