#pragma once

#include <platform/WindowTimer.h>

#include <cstdint>

namespace misc
{

/// Paces work on a window's thread by a message, the tick.
///
/// A tick comes from within platform::HandleMessages of the window's thread, a period after the one before has been
/// handled: there is never more than one on its way, also when its handler handles messages itself. With period 0 each
/// HandleMessages brings a tick.
/// Any member may be called from inside a tick, and so may the destructor. One thread at a time uses the timer.
class vxEnhancedWinTimer
{
public:
    static constexpr std::uint32_t TickMessage = 20024;

    /// Suspended once: ticks begin a period after the first Resume.
    /// @param period in milliseconds
    vxEnhancedWinTimer(const platform::WindowHandle& window, std::uint32_t period);

    void SetWindow(const platform::WindowHandle& window) { m_timer.SetWindow(window); }

    /// The period is in milliseconds. Holds from the next period on.
    void SetPeriod(std::uint32_t period);

    /// Lifts all suspensions, however many there are.
    void Resume();

    /// No further tick begins until the next Resume. Returns at once, also while one is being handled.
    /// @returns how many suspensions there were already
    std::uint32_t Suspend();

    /// Whether each tick follows the one before at once.
    [[nodiscard]] bool IsRestless() const noexcept { return m_suspensions == 0 && m_period == 0; }

private:
    platform::WindowTimer m_timer;
    std::uint32_t m_period;
    std::uint32_t m_suspensions = 1;
};

} // namespace misc
