#pragma once

#include <platform/InputSource.h>
#include <platform/MessageDescriptor.h>
#include <platform/MessageWindow.h>
#include <platform/WindowTimer.h>

#include <atomic>
#include <chrono>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <optional>
#include <thread>
#include <vector>

/// For the sources of this folder only.
namespace platform
{

/// Guards all queues, windows and timers. One lock for all can't be taken in the wrong order, and nobody holds it for
/// long: never while a handler runs.
inline std::mutex messageLock;

/// What waits for one thread.
class MessageQueue
{
public:
    using Clock = MessageDescriptor::Clock;
    using Lock = std::unique_lock<std::mutex>;

    [[nodiscard]] static std::shared_ptr<MessageQueue> OfThisThread();

    /// The same for those who call it at once, and very often: it is there as long as the thread.
    template <class Function>
    static decltype(auto) Use(const Function& function)
    {
        return known != nullptr ? function(*known) : function(*OfThisThread());
    }

    MessageQueue();

    /// Belongs to the queue's own thread.
    void HandleWaiting();
    bool Wait(std::optional<std::chrono::milliseconds> limit);
    [[nodiscard]] const MessageDescriptor& GetDescriptor();
    [[nodiscard]] bool MayInputCome() const noexcept { return !m_sources.empty() || m_hasOverlaps; }
    [[nodiscard]] bool HasMail() const noexcept { return m_hasMail.load(std::memory_order_acquire); }
    [[nodiscard]] bool IsInputWaiting(std::uint32_t kinds);
    void AddSource(InputSource& source);
    void RemoveSource(const InputSource& source) noexcept;

    /// Any thread may call it. Takes copies, as a handler that runs meanwhile may change what the caller holds.
    std::optional<std::int64_t> SendTo(std::shared_ptr<WindowHandle::Window> window, Message message);

    /// Any thread may call it that holds messageLock.
    void PostTo(const std::shared_ptr<WindowHandle::Window>& window, const Message& message);
    void AddTimer(const std::shared_ptr<WindowTimer::State>& timer);
    void RemoveTimer(const std::shared_ptr<WindowTimer::State>& timer);
    void RemoveWindow(const std::shared_ptr<WindowHandle::Window>& window);

    /// Makes the descriptor tell whether something waits. Follows each change, with messageLock held; only timers that
    /// go off are announced together, since they mostly follow each other at once, and each call of the system takes
    /// longer than many a handler.
    void Announce() noexcept;

    /// Handles what is sent to this thread, and nothing else, until another one has set the flag and called Wake.
    void HandleSentUntil(Lock& lock, const bool& done);
    void Wake() noexcept { m_changed.notify_all(); }

private:
    struct Sent;
    struct Posted
    {
        std::shared_ptr<WindowHandle::Window> window;
        Message message;
    };

    void Close();
    void HandleEach(Lock& lock, Clock::time_point start);
    void HandleFirstSent(Lock& lock);
    void HandleFirstPosted(Lock& lock);
    void HandleInput(Lock& lock);
    [[nodiscard]] bool IsRestless() const;
    bool HandleFirstTimer(Lock& lock, Clock::time_point start);
    void OpenDescriptor();
    [[nodiscard]] bool HasTakenInput() const;
    void AnnounceAll(Lock& lock);
    void LeaveParentProcess() noexcept;

    static thread_local constinit MessageQueue* known; ///< of this thread; null before the first use and after its end

    const std::thread::id m_thread = std::this_thread::get_id();
    bool m_closed = false; ///< the thread has ended
    std::deque<Sent*> m_sent;
    std::deque<Posted> m_posted;
    std::vector<std::shared_ptr<WindowTimer::State>> m_timers;
    std::vector<InputSource*> m_sources;
    Clock::time_point m_lastStart; ///< of handling what waits
    Clock::time_point m_lastInput; ///< when somebody last looked for it
    bool m_inputTaken = false;     ///< by a source, into its memory: its descriptor may no longer show it
    std::condition_variable m_changed;
    std::atomic<bool> m_hasMail = false;     ///< something is posted or sent
    std::atomic<bool> m_isRestless = false;  ///< by what was last announced; for who has no lock
    std::atomic<bool> m_hasOverlaps = false; ///< some timer allows that

    std::optional<MessageDescriptor> m_descriptor; ///< once somebody asks for it: who only sends needs none
    unsigned m_process;                            ///< the one whose descriptor it is
};

struct WindowHandle::Window
{
    const std::shared_ptr<MessageQueue> queue;
    std::shared_ptr<const MessageWindow::Handler> handler; ///< none once the window has gone
};

struct WindowTimer::State
{
    const Message message;
    const Overlap overlap;
    std::chrono::milliseconds period;
    std::shared_ptr<WindowHandle::Window> window;
    MessageQueue::Clock::time_point due;
    bool running = false;
    bool blocked = false; ///< until the window has handled the message

    /// @param start of the messages that are being handled. Without a period, the next one comes with the next of
    /// them, so nobody has to look at the clock: some timers have millions of messages
    void BeginPeriod(MessageQueue::Clock::time_point start = {})
    {
        due = period.count() == 0 ? start : MessageQueue::Clock::now() + period;
    }
    [[nodiscard]] MessageQueue::Clock::time_point GetNext() const
    {
        return running && !blocked ? due : MessageQueue::Clock::time_point::max();
    }
    void Announce() const
    {
        if (window)
            window->queue->Announce();
    }
};

} // namespace platform
