#pragma once

#include <chrono>

namespace platform
{

/// Whether it is later than that. As long as it isn't, by milliseconds, this takes a fraction of a look at the clock.
[[nodiscard]] bool IsPast(std::chrono::steady_clock::time_point time) noexcept;

/// The time of the system's last tick, of which there are some hundreds a second. Takes a fraction of a look at the
/// clock, too.
[[nodiscard]] std::chrono::steady_clock::time_point GetTimeOfTick() noexcept;

} // namespace platform
