#pragma once

#include <chrono>

namespace platform
{

/// Whether it is later than that. As long as it isn't, by milliseconds, this takes a fraction of a look at the clock.
[[nodiscard]] bool IsPast(std::chrono::steady_clock::time_point time) noexcept;

} // namespace platform
