#pragma once

#include <post/builders/PoseSolver.h>

namespace post
{

/// A step with the tool drawn back along its axis, as far as the parameters say. After a rapid move, which has left the
/// cut, that is no further than the linear axes go where their limits count.
/// @param next the move of the toolpath that this leads to
[[nodiscard]] ROVAN_API PostedStep MakeRetract(const PostedStep& step, const PostedStep& next, vxPostedMove::Type type,
                                               const PoseSolver& solver);

} // namespace post
