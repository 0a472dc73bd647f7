#pragma once

#include <post/builders/PoseSolver.h>

namespace post
{

/// A step with the tool drawn back along its axis, as far as the parameters say.
/// @param next the move of the toolpath that this leads to
[[nodiscard]] ROVAN_API PostedStep MakeRetract(const PostedStep& step, const PostedStep& next, vxPostedMove::Type type,
                                               const PoseSolver& solver);

/// Draws the tool back, has all axes go straight to where it is over its next place, and leaves it there.
[[nodiscard]] ROVAN_API PostedSteps MakeWayAround(const PostedStep& step, const PostedStep& next,
                                                  const PoseSolver& solver);

/// Whether the parameters have the tool drawn back at all.
[[nodiscard]] ROVAN_API bool CanRetract(const vxQDLParam& parameters) noexcept;

/// Tells in the extended data of a step, if it has any, that it was added on the way to another one.
ROVAN_API void MarkInserted(PostedStep& step, const PostedStep& next);

} // namespace post
