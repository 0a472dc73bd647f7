#pragma once

#include <post/builders/PoseSolver.h>

/// How the tool leaves the part while an axis is turned back, and how it returns.
namespace post
{

/// Whether posting has drawn the tool back in both steps, so that axes may turn between them as far as they like.
[[nodiscard]] ROVAN_API bool LeadsThroughAir(const PostedStep& previous, const PostedStep& next) noexcept;

/// The step with the tool drawn back as the parameters say.
/// @param next the move of the toolpath that all this leads to
/// @throws vxPostException NoRewinding where the machine has no room for that, since a turn with the tool in a cut
/// would ruin the part
[[nodiscard]] ROVAN_API PostedStep DrawBack(const PostedStep& step, const PostedStep& next, const PoseSolver& solver);

/// The step again, as the one with which the tool is back on the part.
[[nodiscard]] ROVAN_API PostedStep MakeApproach(const PostedStep& step, const PostedStep& next);

} // namespace post
