/*
 * Joins an event, a timer and further watched descriptors in one epoll descriptor, which is
 * readable while any of them is. Announce sets the event for what waits now and the timer for what
 * comes later, and remembers both settings to save system calls when nothing changes.
 */
#include <platform/MessageDescriptor.h>

#include <platform/systemerror.h>

#include <algorithm>
#include <climits>
#include <sys/epoll.h>
#include <sys/eventfd.h>
#include <sys/timerfd.h>

namespace platform
{
namespace
{

// Call it right after the descriptor was made, while errno still tells of that call.
File Open(int descriptor, const char* what)
{
    if (descriptor < 0)
        ThrowLastError(what);
    return File(descriptor);
}

void SetEvent(const File& event, bool set) noexcept
{
    eventfd_t ignored = 0;
    if (set)
        eventfd_write(event.GetDescriptor(), 1);
    else
        eventfd_read(event.GetDescriptor(), &ignored);
}

void SetAlarm(const File& alarm, MessageDescriptor::Clock::time_point time) noexcept
{
    itimerspec setting{}; // all zero: off
    if (time != MessageDescriptor::Clock::time_point::max())
    {
        // Rounding down keeps the nanoseconds from 0 to 999999999, as timerfd_settime demands: 2.5
        // s become 2 and 500000000.
        const auto seconds = std::chrono::floor<std::chrono::seconds>(time);
        setting.it_value.tv_sec = seconds.time_since_epoch().count();
        setting.it_value.tv_nsec = std::chrono::nanoseconds(time - seconds).count();
    }
    timerfd_settime(alarm.GetDescriptor(), TFD_TIMER_ABSTIME, &setting, nullptr);
}

} // namespace

MessageDescriptor::MessageDescriptor()
    : m_event(Open(eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK), "eventfd")),
      m_alarm(Open(timerfd_create(CLOCK_MONOTONIC, TFD_CLOEXEC | TFD_NONBLOCK), "timerfd_create")),
      m_watcher(Open(epoll_create1(EPOLL_CLOEXEC), "epoll_create1"))
{
    Watch(m_event.GetDescriptor());
    Watch(m_alarm.GetDescriptor());
}

void MessageDescriptor::Announce(bool now, Clock::time_point later) noexcept
{
    if (now != m_eventSet)
        SetEvent(m_event, now);
    m_eventSet = now;
    // While the event is set, the alarm doesn't matter and keeps its old time. So does
    // m_alarmTime, which has to match it for the next comparison.
    if (now || later == m_alarmTime)
        return;
    SetAlarm(m_alarm, later);
    m_alarmTime = later;
}

bool MessageDescriptor::Wait(std::optional<std::chrono::milliseconds> limit) const
{
    constexpr std::chrono::milliseconds longest(INT_MAX);
    const auto end = Clock::now() + std::min(limit.value_or(longest), longest);
    for (;;)
    {
        // Rounded up, or a rest of 0.4 ms would become 0 and the wait would end too early. After a
        // signal the loop waits only for what is left.
        const auto left = std::chrono::ceil<std::chrono::milliseconds>(end - Clock::now());
        const int timeout = limit ? std::max(0, static_cast<int>(left.count())) : -1;
        epoll_event event{};
        const int ready = epoll_wait(Get(), &event, 1, timeout);
        if (ready >= 0)
            return ready > 0;
        if (errno != EINTR)
            ThrowLastError("epoll_wait");
    }
}

void MessageDescriptor::Watch(int descriptor)
{
    epoll_event event{};
    event.events = EPOLLIN;
    if (epoll_ctl(Get(), EPOLL_CTL_ADD, descriptor, &event) != 0)
        ThrowLastError("epoll_ctl");
}

void MessageDescriptor::Forget(int descriptor) noexcept
{
    epoll_ctl(Get(), EPOLL_CTL_DEL, descriptor, nullptr);
}

} // namespace platform
