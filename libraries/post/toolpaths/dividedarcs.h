#pragma once

#include <post/toolpaths/sourcemoves.h>

#include <post/builders/PoseSolver.h>

/// Toolpaths tell an arc by a few of its moves, two at least. A machine that goes straight from one to the next would
/// cut along the chord.
namespace post
{

/// Adds moves on each arc where the chords between those that it has leave it too far, if the parameters have anything
/// divided at all.
/// @returns whether there are any
bool ROVAN_API DivideArcs(SourceMoves& sources, const PoseSolver& solver);

/// Has steps name the moves of the toolpath again, as if none had been added.
ROVAN_API void ForgetAddedMoves(PostedSteps& steps, const SourceMoves& sources);

} // namespace post
