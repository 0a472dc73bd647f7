#pragma once

#include <post/builders/PoseSolver.h>

/// Steps that keep the tool on its path between two moves: machines go straight from step to step, but with their
/// axes, not with the tool.
namespace post
{

/// A step between two others, at a part of the way from 0 to 1, by the interpolation type of the parameters. It
/// belongs to the same move as the next one, and has its feed rate and type.
/// @throws vxPostException OppositeOrientations for a tool that is to be turned round, with no telling which way
[[nodiscard]] ROVAN_API PostedStep MakeStepBetween(const PostedStep& previous, const PostedStep& next, double part,
                                                   const PoseSolver& solver);

/// The same with the tip on its path and each axis turning evenly, whatever the interpolation type is.
[[nodiscard]] ROVAN_API PostedStep MakeBlendedStep(const PostedStep& previous, const PostedStep& next, double part,
                                                   const PoseSolver& solver);

/// What has to stand between two steps, in its order; nothing where they are near enough. Afterwards no axis turns
/// further from step to step than the parameters allow, unless the axes have to turn over in a cut.
/// @throws vxPostException as MakeStepBetween does
[[nodiscard]] ROVAN_API PostedSteps InterpolateMovePair(const PostedStep& previous, const PostedStep& next,
                                                        const PoseSolver& solver);

} // namespace post
