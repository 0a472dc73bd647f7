#pragma once

#include <post/builders/PoseSolver.h>

namespace post
{

/// A step with the tool drawn back along its axis, as far as the parameters say.
/// @param next the move of the toolpath that this leads to
[[nodiscard]] ROVAN_API PostedStep MakeRetract(const PostedStep& step, const PostedStep& next, vxPostedMove::Type type,
                                               const PoseSolver& solver);

/// Tells in the extended data of a step, if it has any, that it was added on the way to another one.
ROVAN_API void MarkInserted(PostedStep& step, const PostedStep& next);

} // namespace post
