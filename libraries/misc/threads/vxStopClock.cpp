#include <misc/threads/vxStopClock.h>

namespace misc
{

void vxStopClock::Start()
{
    m_start = m_stop = Clock::now();
}

void vxStopClock::Stop()
{
    m_stop = Clock::now();
}

std::int64_t vxStopClock::GetDays() const
{
    return GetTotalHours() / 24;
}

std::int64_t vxStopClock::GetHoursOfDay() const
{
    return GetTotalHours() % 24;
}

std::int64_t vxStopClock::GetMinutesOfHour() const
{
    return GetTotalMinutes() % 60;
}

std::int64_t vxStopClock::GetSecondsOfMinute() const
{
    return GetTotalSeconds() % 60;
}

std::int64_t vxStopClock::GetMillisecondsOfSecond() const
{
    return GetTotalMilliseconds() % 1000;
}

std::int64_t vxStopClock::GetTotalHours() const
{
    return Count<std::chrono::hours>();
}

std::int64_t vxStopClock::GetTotalMinutes() const
{
    return Count<std::chrono::minutes>();
}

std::int64_t vxStopClock::GetTotalSeconds() const
{
    return Count<std::chrono::seconds>();
}

std::int64_t vxStopClock::GetTotalMilliseconds() const
{
    return Count<std::chrono::milliseconds>();
}

} // namespace misc
