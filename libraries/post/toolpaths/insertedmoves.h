#pragma once

#include <post/builders/PoseSolver.h>
#include <post/builders/choosing.h>

/// Steps that keep the tool on its path between two moves: machines go straight from step to step, but with their
/// axes, not with the tool.
namespace post
{

/// A step between two others, at a part of the way from 0 to 1, by the interpolation type of the parameters. It
/// belongs to the same move as the next one, and has its feed rate and type.
[[nodiscard]] ROVAN_API PostedStep MakeStepBetween(const PostedStep& previous, const PostedStep& next, double part,
                                                   const PoseSolver& solver);

/// Adds what has to stand between two steps, in their order; nothing where they are near enough. Afterwards no axis
/// turns further from step to step than the parameters allow, unless the tool has to be drawn back for it.
/// @throws vxPostException OppositeOrientations for a tool that is to be turned round, with no telling which way
ROVAN_API void AddStepsBetween(const PostedStep& previous, const PostedStep& next, const PoseSolver& solver,
                               PostedSteps& steps);

/// The same for two steps that turn the tool in the same way.
/// @param solver whose solution the way names; it must never exchange them
ROVAN_API void AddStepsOnWay(const PostedStep& previous, const PostedStep& next, Solution way, const PoseSolver& solver,
                             PostedSteps& steps);

/// As AddStepsBetween, but each axis turns evenly, whatever the interpolation type is.
ROVAN_API void AddBlendedSteps(const PostedStep& previous, const PostedStep& next, const PoseSolver& solver,
                               PostedSteps& steps);

/// From which way of turning the tool to which other one a toolpath goes over.
struct ROVAN_API Crossing
{
    Solution from = Solution::First;
    Solution to = Solution::Second;
};

/// For two steps that turn the tool in different ways: all of the path is gone, and the axes turn over at a
/// place on it where both ways are within the limits.
/// @param solver as AddStepsOnWay takes it
ROVAN_API void AddStepsAcross(const PostedStep& previous, const PostedStep& next, const Crossing& crossing,
                              const PoseSolver& solver, PostedSteps& steps);

} // namespace post
