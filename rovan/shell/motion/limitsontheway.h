#pragma once

#include <rovan/shell/motion/currentway.h>

#include <vector>

namespace shell
{

struct PassedLimit
{
    misc::vxstring axis;
    rovan::vxAxisLimitViolation kind = rovan::vxAxisLimitViolation::None;
};

/// Slides that are within their limits where a move of the current operation begins and ends, but not all the way.
/// @param way of that move
[[nodiscard]] std::vector<PassedLimit> FindLimitsOnTheWay(const Core& core, const AxisWay& way);

} // namespace shell
