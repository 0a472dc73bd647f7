#pragma once

#include <post/builders/PoseSolver.h>

/// Steps that keep the tool on its path between two moves: machines go straight from step to step, but with their
/// axes, not with the tool.
namespace post
{

/// A step between two others, at a part of the way from 0 to 1, by the interpolation type of the parameters. It
/// belongs to the same move as the next one, and has its feed rate and type.
[[nodiscard]] ROVAN_API PostedStep MakeStepBetween(const PostedStep& previous, const PostedStep& next, double part,
                                                   const PoseSolver& solver);

/// Adds what has to stand between two steps, in their order; nothing where they are near enough.
ROVAN_API void AddStepsBetween(const PostedStep& previous, const PostedStep& next, const PoseSolver& solver,
                               PostedSteps& steps);

} // namespace post
