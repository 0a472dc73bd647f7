#include <platform/clock.h>

#include <ctime>

namespace platform
{

bool IsPast(std::chrono::steady_clock::time_point time) noexcept
{
    // What the system has written down at its last tick is old by that much at most.
    constexpr std::chrono::milliseconds longestTick(10);
    timespec noted{};
    clock_gettime(CLOCK_MONOTONIC_COARSE, &noted);
    const auto atTick = std::chrono::seconds(noted.tv_sec) + std::chrono::nanoseconds(noted.tv_nsec);
    return time.time_since_epoch() < atTick + longestTick && time < std::chrono::steady_clock::now();
}

} // namespace platform
