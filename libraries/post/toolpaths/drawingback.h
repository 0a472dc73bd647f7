#pragma once

#include <post/builders/PoseSolver.h>
#include <post/toolpaths/PartExtent.h>

/// How the tool leaves the part while an axis is turned back, and how it returns.
namespace post
{

/// Whether posting has drawn the tool back in both steps, so that axes may turn between them as far as they like.
[[nodiscard]] ROVAN_API bool LeadsThroughAir(const PostedStep& previous, const PostedStep& next) noexcept;

/// @param next the move of the toolpath that all this leads to
/// @param axis which is then turned back, with the linear axes at rest
/// @param turn in degrees
/// @throws vxPostException NoRewinding where that isn't possible, since a turn with the tool in a cut would ruin the
/// part
[[nodiscard]] ROVAN_API PostedSteps DrawBack(const PostedStep& step, const PostedStep& next, std::size_t axis,
                                             double turn, const PartExtent& part, const PoseSolver& solver);

/// The step again, as the one with which the tool is back on the part.
[[nodiscard]] ROVAN_API PostedStep MakeApproach(const PostedStep& step, const PostedStep& next);

} // namespace post
