#pragma once

#include <post/toolpaths/sourcemoves.h>

#include <post/builders/PoseSolver.h>

/// Machines go straight from step to step, but with their axes. So where these turn, the tip of the tool leaves its
/// path between two steps, and the more the further it is from the axis.
namespace post
{

/// How far the tip may leave its path: a twentieth of a millimetre.
/// @returns the length in these units
[[nodiscard]] ROVAN_API double GetLongestDeviation(measures::vxUnitsFactory::Units units);

/// How far the tip gets from the line between two steps while the machine goes there, in its units.
[[nodiscard]] ROVAN_API double GetTipDeviation(const PostedStep& from, const PostedStep& to, const PoseSolver& solver);

/// Adds steps where the tip would leave its path further: to cuts if the parameters have turns divided at all, and to
/// rapid moves near the part. Nothing keeps it there where a linear axis would have to go beyond its limits, or where
/// slides that turn with a table nearly lie in one plane.
ROVAN_API void KeepTipOnPath(PostedSteps& steps, const PoseSolver& solver);

/// Has steps tell where the tip leaves its path all the same while it cuts. An arc that hasn't been divided counts as
/// straight: its steps have a record of it.
ROVAN_API void MarkStrayingCuts(PostedSteps& steps, const SourceMoves& sources, const PoseSolver& solver);

} // namespace post
