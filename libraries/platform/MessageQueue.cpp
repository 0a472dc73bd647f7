#include <platform/MessageQueue.h>

#include <algorithm>
#include <exception>
#include <utility>

#include <pthread.h>

namespace platform
{
namespace
{

/// Each forked child has a number of its own.
unsigned thisProcess = 0;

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

thread_local constinit MessageQueue* MessageQueue::known = nullptr;

/// Lives with its sender, who waits until it is answered.
struct MessageQueue::Sent
{
    const std::shared_ptr<WindowHandle::Window>& window;
    const Message& message;
    const std::shared_ptr<MessageQueue>& sender;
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
        Holder() { known = queue.get(); }
        ~Holder()
        {
            known = nullptr;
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

MessageQueue::MessageQueue() : m_process(thisProcess)
{
    [[maybe_unused]] static const int watching = pthread_atfork([] { messageLock.lock(); },
                                                                [] { messageLock.unlock(); },
                                                                []
                                                                {
                                                                    ++thisProcess;
                                                                    messageLock.unlock();
                                                                });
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
    m_isRestless = false;
    m_descriptor.reset();
}

void MessageQueue::HandleWaiting()
{
    const auto start = Clock::now();
    Lock lock(messageLock);
    try
    {
        HandleEach(lock, start);
    }
    catch (...)
    {
        AnnounceAll(lock);
        throw;
    }
    AnnounceAll(lock);
}

void MessageQueue::HandleEach(Lock& lock, Clock::time_point start)
{
    // Each look for input is a call of the system, which takes longer than many a handler.
    constexpr std::chrono::milliseconds inputInterval(1);
    const bool looksForInput = !IsRestless() || start - m_lastInput >= inputInterval;
    m_lastStart = start;

    // A handler may handle some of them itself.
    for (auto count = m_sent.size(); count > 0 && !m_sent.empty(); --count)
        HandleFirstSent(lock);
    for (auto count = m_posted.size(); count > 0 && !m_posted.empty(); --count)
        HandleFirstPosted(lock);
    if (looksForInput)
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
    m_lastInput = m_lastStart;
    m_inputTaken = false;
    Announce();
    const Unlocked unlocked(lock);
    for (InputSource* source : std::vector(m_sources))
        if (std::ranges::find(m_sources, source) != m_sources.end()) // one may end another
            source->HandleInput();
}

/// Those that go off while this is going on have to wait.
bool MessageQueue::HandleFirstTimer(Lock& lock, Clock::time_point start)
{
    const auto first = std::ranges::min_element(m_timers, {}, [](const auto& timer) { return timer->GetNext(); });
    if (first == m_timers.end() || (*first)->GetNext() >= start)
        return false;

    /// Lets the next message follow, also when the handler throws.
    struct Handling
    {
        const MessageQueue& queue;
        const std::shared_ptr<WindowTimer::State> timer;
        const Clock::time_point start;
        ~Handling()
        {
            if (!timer->blocked)
                return;
            timer->blocked = false;
            timer->BeginPeriod(start);
            if (timer->window &&
                timer->window->queue.get() != &queue) // the handler has sent it to another thread, which sleeps
                timer->Announce();
        }
    };
    const Handling handling{*this, *first, start};
    WindowTimer::State& timer = *handling.timer;
    timer.blocked = timer.overlap == WindowTimer::Overlap::None;
    if (!timer.blocked)
        timer.BeginPeriod(start);
    CallHandler(lock, timer.window->handler, timer.message); // the descriptor follows when all are handled
    return true;
}

const MessageDescriptor& MessageQueue::GetDescriptor()
{
    const Lock lock(messageLock);
    OpenDescriptor();
    return *m_descriptor;
}

void MessageQueue::OpenDescriptor()
{
    LeaveParentProcess();
    if (m_descriptor)
        return;
    MessageDescriptor descriptor;
    for (const InputSource* source : m_sources)
        descriptor.Watch(source->m_descriptor);
    m_descriptor = std::move(descriptor);
    Announce();
}

bool MessageQueue::Wait(std::optional<std::chrono::milliseconds> limit)
{
    if (m_isRestless && m_process == thisProcess) // as in runs of millions of messages
        return true;
    {
        Lock lock(messageLock);
        OpenDescriptor();
        AnnounceAll(lock);
        if (m_descriptor->IsSet())
            return true;
    }
    return m_descriptor->Wait(limit);
}

bool MessageQueue::IsInputWaiting(std::uint32_t kinds)
{
    if (HasTakenInput() != m_inputTaken)
    {
        Lock lock(messageLock);
        AnnounceAll(lock);
    }
    if (std::ranges::any_of(m_sources, [kinds](auto* source) { return source->HasInput(kinds); }))
        return true;
    if ((kinds & InputTimers) == 0 || !m_hasOverlaps)
        return false;
    const Lock lock(messageLock);
    return std::ranges::any_of(m_timers,
                               [](const auto& timer)
                               {
                                   return timer->overlap == WindowTimer::Overlap::Allowed &&
                                          timer->GetNext() != Clock::time_point::max() &&
                                          timer->GetNext() <= Clock::now();
                               });
}

/// Whether some timer has no period. Its messages follow each other at once, so somebody soon comes again.
bool MessageQueue::IsRestless() const
{
    return std::ranges::any_of(m_timers, [this](const auto& timer) { return timer->GetNext() <= m_lastStart; });
}

/// Whoever talks to a screen may find input among the answers, and a source that is asked for some kinds may find
/// others. It then has them in its memory, and nobody would come for them.
bool MessageQueue::HasTakenInput() const
{
    return std::ranges::any_of(m_sources, [](auto* source) { return source->HasInput(InputAny); });
}

void MessageQueue::AnnounceAll(Lock& lock)
{
    if (!m_sources.empty() && IsRestless())
        m_inputTaken = true; // perhaps: it counts only once nothing else waits, and then somebody looks
    else if (!m_sources.empty())
    {
        lock.unlock();
        const bool taken = HasTakenInput();
        lock.lock();
        m_inputTaken = taken;
    }
    Announce();
}

void MessageQueue::AddSource(InputSource& source)
{
    const Lock lock(messageLock);
    LeaveParentProcess();
    if (m_descriptor)
        m_descriptor->Watch(source.m_descriptor);
    m_sources.push_back(&source);
}

void MessageQueue::RemoveSource(const InputSource& source) noexcept
{
    const Lock lock(messageLock);
    std::erase(m_sources, &source);
    m_inputTaken = m_inputTaken && !m_sources.empty();
    Announce();
    if (m_descriptor)
        m_descriptor->Forget(source.m_descriptor);
}

std::optional<std::int64_t> MessageQueue::SendTo(std::shared_ptr<WindowHandle::Window> window, Message message)
{
    const auto sender = OfThisThread();
    Lock lock(messageLock);
    if (m_closed || !window->handler)
        return std::nullopt;
    if (m_thread == std::this_thread::get_id())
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
    m_hasOverlaps = m_hasOverlaps || timer->overlap == WindowTimer::Overlap::Allowed;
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
    LeaveParentProcess();
    m_hasMail.store(!m_sent.empty() || !m_posted.empty(), std::memory_order_release);
    if (!m_descriptor)
        return;
    auto next = Clock::time_point::max();
    for (const auto& timer : m_timers)
        next = std::min(next, timer->GetNext());
    const bool isRestless = next <= m_lastStart;
    const bool isWaiting = m_hasMail || m_inputTaken || isRestless;
    const bool isDue = isWaiting || (next != Clock::time_point::max() && next <= Clock::now());
    m_isRestless.store(isRestless, std::memory_order_release);
    m_descriptor->Announce(isDue, next);
}

/// A forked child has copies of all queues, but shares the descriptors: what it does to them, its parent would miss.
void MessageQueue::LeaveParentProcess() noexcept
{
    if (m_process == thisProcess)
        return;
    m_process = thisProcess;
    m_isRestless = false;
    m_descriptor.reset();
}

} // namespace platform
