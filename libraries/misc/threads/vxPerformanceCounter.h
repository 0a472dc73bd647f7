#pragma once

#include <chrono>

namespace misc
{

/// Tells how much time has passed, at the price of reading the clock.
class vxPerformanceCounter
{
public:
    void Restart() noexcept { m_start = Clock::now(); }

    /// Since Restart or, before that, since the counter was made.
    [[nodiscard]] double GetElapsedSeconds() const noexcept
    {
        return std::chrono::duration<double>(Clock::now() - m_start).count();
    }

private:
    using Clock = std::chrono::steady_clock;

    Clock::time_point m_start = Clock::now();
};

} // namespace misc
