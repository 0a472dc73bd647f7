#include <platform/MessageQueue.h>

#include <platform/systemerror.h>

#include <algorithm>
#include <climits>
#include <exception>
#include <sys/epoll.h>
#include <sys/eventfd.h>
#include <sys/timerfd.h>

namespace platform
{
namespace
{

File Open(int descriptor, const char* what)
{
    if (descriptor < 0)
        ThrowLastError(what);
    return File(descriptor);
}

void Watch(const File& watcher, int descriptor)
{
    epoll_event event{};
    event.events = EPOLLIN;
    if (epoll_ctl(watcher.GetDescriptor(), EPOLL_CTL_ADD, descriptor, &event) != 0)
        ThrowLastError("epoll_ctl");
}

void SetEvent(const File& event, bool set) noexcept
{
    eventfd_t ignored = 0;
    if (set)
        eventfd_write(event.GetDescriptor(), 1);
    else
        eventfd_read(event.GetDescriptor(), &ignored);
}

void SetAlarm(const File& alarm, MessageQueue::Clock::time_point time) noexcept
{
    itimerspec setting{}; // all zero: off
    if (time != MessageQueue::Clock::time_point::max())
    {
        const auto seconds = std::chrono::floor<std::chrono::seconds>(time);
        setting.it_value.tv_sec = seconds.time_since_epoch().count();
        setting.it_value.tv_nsec = std::chrono::nanoseconds(time - seconds).count();
    }
    timerfd_settime(alarm.GetDescriptor(), TFD_TIMER_ABSTIME, &setting, nullptr);
}

/// Gives a lock up for a while.
class Unlocked
{
public:
    explicit Unlocked(MessageQueue::Lock& lock) : m_lock(lock) { m_lock.unlock(); }
    Unlocked(const Unlocked&) = delete;
    Unlocked& operator=(const Unlocked&) = delete;
    ~Unlocked() { m_lock.lock(); }

private:
    MessageQueue::Lock& m_lock;
};

std::int64_t CallHandler(MessageQueue::Lock& lock, std::shared_ptr<const MessageWindow::Handler> handler,
                         const Message& message)
{
    const Unlocked unlocked(lock);
    // The window may end meanwhile. What its handler holds then goes here, where no lock is held.
    const auto running = std::move(handler);
    return (*running)(message);
}

} // namespace

/// Lives with its sender, who waits until it is answered.
struct MessageQueue::Sent
{
    const std::shared_ptr<WindowHandle::Window>& window;
    const Message& message;
    const std::shared_ptr<MessageQueue> sender;
    bool answered = false;
    std::optional<std::int64_t> answer = std::nullopt;
    std::exception_ptr failure = nullptr;

    void Return() noexcept
    {
        answered = true;
        sender->Wake();
    }
};

std::shared_ptr<MessageQueue> MessageQueue::OfThisThread()
{
    thread_local bool ended = false;
    struct Holder
    {
        const std::shared_ptr<MessageQueue> queue = std::make_shared<MessageQueue>();
        ~Holder()
        {
            queue->Close();
            ended = true;
        }
    };

    // Process-wide objects go after what the main thread holds, and may still have to wait for other threads.
    if (ended)
        return std::make_shared<MessageQueue>();
    thread_local const Holder holder;
    return holder.queue;
}

MessageQueue::MessageQueue()
    : m_event(Open(eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK), "eventfd")),
      m_alarm(Open(timerfd_create(CLOCK_MONOTONIC, TFD_CLOEXEC | TFD_NONBLOCK), "timerfd_create")),
      m_descriptor(Open(epoll_create1(EPOLL_CLOEXEC), "epoll_create1"))
{
    Watch(m_descriptor, m_event.GetDescriptor());
    Watch(m_descriptor, m_alarm.GetDescriptor());
}

void MessageQueue::Close()
{
    const Lock lock(messageLock);
    m_closed = true;
    for (Sent* sent : m_sent)
        sent->Return();
    m_sent.clear();
    m_posted.clear();
    m_timers.clear();
}

void MessageQueue::HandleWaiting()
{
    const auto start = Clock::now();
    Lock lock(messageLock);

    // A handler may handle some of them itself.
    for (auto count = m_sent.size(); count > 0 && !m_sent.empty(); --count)
        HandleFirstSent(lock);
    for (auto count = m_posted.size(); count > 0 && !m_posted.empty(); --count)
        HandleFirstPosted(lock);
    HandleInput(lock);
    while (HandleFirstTimer(lock, start))
    {
    }
}

void MessageQueue::HandleFirstSent(Lock& lock)
{
    Sent& sent = *m_sent.front();
    m_sent.pop_front();
    Announce();
    try
    {
        sent.answer = CallHandler(lock, sent.window->handler, sent.message);
    }
    catch (...)
    {
        sent.failure = std::current_exception();
    }
    sent.Return();
}

void MessageQueue::HandleFirstPosted(Lock& lock)
{
    const Posted posted = std::move(m_posted.front());
    m_posted.pop_front();
    Announce();
    CallHandler(lock, posted.window->handler, posted.message);
}

void MessageQueue::HandleInput(Lock& lock)
{
    if (m_sources.empty())
        return;
    m_inputSeen = false;
    Announce();
    const Unlocked unlocked(lock);
    for (InputSource* source : std::vector(m_sources))
        if (std::ranges::find(m_sources, source) != m_sources.end()) // one may end another
            source->HandleInput();
}

bool MessageQueue::HandleFirstTimer(Lock& lock, Clock::time_point dueBy)
{
    const auto first = std::ranges::min_element(m_timers, {}, [](const auto& timer) { return timer->GetNext(); });
    if (first == m_timers.end() || (*first)->GetNext() > dueBy)
        return false;

    /// Lets the next message follow, also when the handler throws.
    struct Handling
    {
        const std::shared_ptr<WindowTimer::State> timer;
        ~Handling()
        {
            if (!timer->blocked)
                return;
            timer->blocked = false;
            timer->BeginPeriod();
            timer->Announce();
        }
    };
    const Handling handling{*first};
    WindowTimer::State& timer = *handling.timer;
    timer.blocked = timer.overlap == WindowTimer::Overlap::None;
    timer.BeginPeriod();
    Announce();
    CallHandler(lock, timer.window->handler, timer.message);
    return true;
}

bool MessageQueue::Wait(std::optional<std::chrono::milliseconds> limit) const
{
    constexpr std::chrono::milliseconds longest(INT_MAX);
    const auto end = Clock::now() + std::min(limit.value_or(longest), longest);
    for (;;)
    {
        const auto left = std::chrono::ceil<std::chrono::milliseconds>(end - Clock::now());
        const int timeout = limit ? std::max(0, static_cast<int>(left.count())) : -1;
        epoll_event event{};
        const int ready = epoll_wait(m_descriptor.GetDescriptor(), &event, 1, timeout);
        if (ready >= 0)
            return ready > 0;
        if (errno != EINTR)
            ThrowLastError("epoll_wait");
    }
}

bool MessageQueue::IsInputWaiting(std::uint32_t kinds)
{
    const bool found = std::ranges::any_of(m_sources, [kinds](auto* source) { return source->HasInput(kinds); });
    const Lock lock(messageLock);
    if (found)
    {
        m_inputSeen = true;
        Announce();
        return true;
    }
    const auto now = Clock::now();
    return (kinds & InputTimers) != 0 &&
           std::ranges::any_of(m_timers, [now](const auto& timer)
                               { return timer->overlap == WindowTimer::Overlap::Allowed && timer->GetNext() <= now; });
}

void MessageQueue::AddSource(InputSource& source, int descriptor)
{
    Watch(m_descriptor, descriptor);
    m_sources.push_back(&source);
}

void MessageQueue::RemoveSource(const InputSource& source, int descriptor) noexcept
{
    std::erase(m_sources, &source);
    epoll_ctl(m_descriptor.GetDescriptor(), EPOLL_CTL_DEL, descriptor, nullptr);
    const Lock lock(messageLock);
    m_inputSeen = m_inputSeen && !m_sources.empty();
    Announce();
}

std::optional<std::int64_t> MessageQueue::SendTo(const std::shared_ptr<WindowHandle::Window>& window,
                                                 const Message& message)
{
    const auto sender = OfThisThread();
    Lock lock(messageLock);
    if (m_closed || !window->handler)
        return std::nullopt;
    if (sender.get() == this)
        return CallHandler(lock, window->handler, message);

    Sent sent{window, message, sender};
    m_sent.push_back(&sent);
    Announce();
    Wake();
    sender->HandleSentUntil(lock, sent.answered);
    lock.unlock();
    if (sent.failure)
        std::rethrow_exception(sent.failure);
    return sent.answer;
}

void MessageQueue::HandleSentUntil(Lock& lock, const bool& done)
{
    while (!done)
    {
        if (m_sent.empty())
            m_changed.wait(lock);
        else
            HandleFirstSent(lock);
    }
}

void MessageQueue::PostTo(const std::shared_ptr<WindowHandle::Window>& window, const Message& message)
{
    if (m_closed || !window->handler)
        return;
    m_posted.push_back({window, message});
    Announce();
}

void MessageQueue::AddTimer(const std::shared_ptr<WindowTimer::State>& timer)
{
    if (m_closed || !timer->window->handler)
        return;
    m_timers.push_back(timer);
    Announce();
}

void MessageQueue::RemoveTimer(const std::shared_ptr<WindowTimer::State>& timer)
{
    std::erase(m_timers, timer);
    Announce();
}

void MessageQueue::RemoveWindow(const std::shared_ptr<WindowHandle::Window>& window)
{
    std::erase_if(m_sent,
                  [&window](Sent* sent)
                  {
                      if (sent->window != window)
                          return false;
                      sent->Return();
                      return true;
                  });
    std::erase_if(m_posted, [&window](const Posted& posted) { return posted.window == window; });
    std::erase_if(m_timers, [&window](const auto& timer) { return timer->window == window; });
    Announce();
}

void MessageQueue::Announce() noexcept
{
    auto next = Clock::time_point::max();
    for (const auto& timer : m_timers)
        next = std::min(next, timer->GetNext());

    const bool waiting = !m_sent.empty() || !m_posted.empty() || m_inputSeen || next <= Clock::now();
    if (waiting != m_eventSet)
        SetEvent(m_event, waiting);
    m_eventSet = waiting;
    if (waiting || next == m_alarmTime)
        return;
    SetAlarm(m_alarm, next);
    m_alarmTime = next;
}

} // namespace platform
