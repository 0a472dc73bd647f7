#pragma once

#include <rovan/shell/core/Core.h>

#include <functional>

namespace shell
{

/// The axis values after a share of a move, above 0 and up to 1. Without any where they can't be found: the axes count
/// as going evenly there.
using AxisWay = std::function<Core::Move(double share)>;

/// Axes don't always go evenly within a move: some turn the short way round, and others keep the tip of the tool on its
/// arc or on a line.
/// @returns null when they do so in the current move, whether it is the programme's or the host's
[[nodiscard]] AxisWay FollowCurrentMove(const Core& core);

} // namespace shell
