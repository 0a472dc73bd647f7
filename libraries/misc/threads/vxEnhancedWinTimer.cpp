#include <misc/threads/vxEnhancedWinTimer.h>

namespace misc
{

vxEnhancedWinTimer::vxEnhancedWinTimer(const platform::WindowHandle& window, std::uint32_t period)
    : m_timer(window, {TickMessage}, std::chrono::milliseconds(period), platform::WindowTimer::Overlap::None),
      m_period(period)
{
}

void vxEnhancedWinTimer::SetPeriod(std::uint32_t period)
{
    m_period = period;
    m_timer.SetPeriod(std::chrono::milliseconds(period));
}

void vxEnhancedWinTimer::Resume()
{
    if (m_suspensions == 0)
        return;
    m_suspensions = 0;
    m_timer.Start();
}

std::uint32_t vxEnhancedWinTimer::Suspend()
{
    m_timer.Stop();
    return m_suspensions++;
}

} // namespace misc
