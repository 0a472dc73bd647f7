#include <platform/clock.h>

#include <ctime>

namespace platform
{

bool IsPast(std::chrono::steady_clock::time_point time) noexcept
{
    // What the system has written down at its last tick is old by that much at most.
    constexpr std::chrono::milliseconds longestTick(10);
    return time < GetTimeOfTick() + longestTick && time < std::chrono::steady_clock::now();
}

std::chrono::steady_clock::time_point GetTimeOfTick() noexcept
{
    timespec noted{};
    clock_gettime(CLOCK_MONOTONIC_COARSE, &noted);
    return std::chrono::steady_clock::time_point(std::chrono::seconds(noted.tv_sec) +
                                                 std::chrono::nanoseconds(noted.tv_nsec));
}

} // namespace platform
