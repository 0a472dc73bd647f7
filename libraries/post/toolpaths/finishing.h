#pragma once

#include <post/toolpaths/sourcemoves.h>

#include <post/builders/PoseSolver.h>

/// What is done to the steps of a toolpath once they stand. Each goes through all of them once.
namespace post
{

/// Adds whole turns, so that no rotary axis turns by more than half a turn between two steps.
ROVAN_API void UnwindAngles(PostedSteps& steps);

/// Draws the tool back and lets it come back where a rotary axis turns by more than the parameters allow in a cut.
ROVAN_API void RetractAtLargeTurns(PostedSteps& steps, const PoseSolver& solver);

/// Has the last step come first. Ways between a rapid move and one that cuts aren't gone rapidly then: the first one
/// leads into material, and the last one was a cut.
ROVAN_API void Reverse(PostedSteps& steps);

/// Has a toolpath go on from where another one has ended: rotary axes by the shortest turn that their limits allow, and
/// with the tool drawn back where that is larger than the parameters allow.
/// @param last of the other toolpath, which then stands in front of the steps
ROVAN_API void ContinueFrom(const PostedStep& last, PostedSteps& steps, const PoseSolver& solver);

/// Gives the steps on each arc its record. Hosts know none from machines with a fixed third rotary axis.
ROVAN_API void AttachArcs(PostedSteps& steps, const SourceMoves& sources, const PoseSolver& solver);

/// Gives an angle in the turn that is asked for.
[[nodiscard]] ROVAN_API double ApplyAngleMode(double angle, PostingSetup::AngleMode mode) noexcept;

/// Gives each angle in the turn that the setup asks for.
ROVAN_API void ApplyAngleModes(PostedSteps& steps, const PostingSetup& setup);

/// Takes away steps in which no axis moves, but for those that an arc needs.
ROVAN_API void RemoveDuplicates(PostedSteps& steps);

/// Tells in another frame where the tool is on the part, and how it stands there. No axis moves for it.
ROVAN_API void PlaceOnPart(PostedSteps& steps, const vxMachDef::Matrix& place);

} // namespace post
