#pragma once

#include <post/builders/PoseSolver.h>

#include <optional>
#include <span>

namespace post
{

/// Where a rotary axis that may stand anywhere has to stand so that the machine keeps its limits: as near as possible
/// to an angle, by whole degrees, and at a stop if it is indexing. That angle itself where there is none.
/// @param steps which are all gone with the axis there
[[nodiscard]] ROVAN_API std::optional<double> FindAngleWithinLimits(std::span<const PostedStep> steps, std::size_t axis,
                                                                    double angle, const PoseSolver& solver);

} // namespace post
