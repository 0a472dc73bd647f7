#pragma once

#include <post/builders/PoseSolver.h>

namespace post
{

/// A step with the tool drawn back along its axis, as far as the parameters say, and no further than the linear axes
/// go where their limits count.
/// @param next the move of the toolpath that this leads to
/// @param times the distance of the parameters is taken
[[nodiscard]] ROVAN_API PostedStep MakeRetract(const PostedStep& step, const PostedStep& next, vxPostedMove::Type type,
                                               const PoseSolver& solver, double times = 1);

} // namespace post
