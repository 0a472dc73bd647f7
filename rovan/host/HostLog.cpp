/*
 * Carries log lines to the notification handlers on one thread. The logger's stream hands each
 * line to a shared Relay, which tells it at once on its own thread, or else queues it and posts a
 * message to a window whose handler empties the queue.
 */
#include <rovan/host/HostLog.h>

#include <rovan/messages/applicationlog.h>
#include <rovan/messages/vxRovanNotifierTxtOutputStream.h>
#include <rovan/notify/vxRovanNotificationDispatcher.h>

#include <mutex>
#include <thread>

class HostLog::Relay
{
public:
    Relay(const vxRovanNotificationDispatcher& dispatcher, const Keeper& keeper)
        : m_dispatcher(&dispatcher), m_keeper(keeper)
    {
    }

    void SetWindow(const platform::WindowHandle& window) { m_window = window; }
    void Close() noexcept { m_dispatcher = nullptr; }

    void Take(const misc::vxWarningMessage& line)
    {
        if (std::this_thread::get_id() == m_thread)
        {
            // Lines that other threads have queued come first, so that handlers hear them before
            // this later one.
            DeliverWaiting();
            // Unlike for queued lines, an exception of a handler reaches the writer here.
            Tell(line);
            return;
        }
        {
            const std::scoped_lock lock(m_mutex);
            m_waiting.push_back(line);
        }
        m_window.Post({});
    }

    void DeliverWaiting()
    {
        std::vector<misc::vxWarningMessage> lines;
        {
            // The lock covers only the swap. Handlers run without it, so they may write to the log
            // themselves without a deadlock.
            const std::scoped_lock lock(m_mutex);
            lines.swap(m_waiting);
        }
        for (const misc::vxWarningMessage& line : lines)
            try
            {
                Tell(line);
            }
            catch (...)
            {
                // who has written it has long gone on
            }
    }

private:
    void Tell(const misc::vxWarningMessage& line) const
    {
        if (m_dispatcher == nullptr)
            return;
        // Held until the handlers return, as one of them may give up the last other share of the
        // simulation.
        const auto kept = m_keeper();
        m_dispatcher->NotifyWarningMessage(line);
    }

    const vxRovanNotificationDispatcher* m_dispatcher; ///< only for its thread
    const Keeper m_keeper;
    const std::thread::id m_thread = std::this_thread::get_id();
    platform::WindowHandle m_window;
    std::mutex m_mutex;
    std::vector<misc::vxWarningMessage> m_waiting;
};

HostLog::HostLog(const vxRovanNotificationDispatcher& dispatcher, const Keeper& keeper)
    : m_relay(std::make_shared<Relay>(dispatcher, keeper)),
      m_window(
          [relay = m_relay](const platform::Message&)
          {
              relay->DeliverWaiting();
              return 0;
          }),
      m_logger(misc::MakeAutoPointer<misc::vxLogger>(misc::MakeAutoPointer<vxRovanNotifierTxtOutputStream>(
          [relay = m_relay](const misc::vxWarningMessage& line) { relay->Take(line); })))
{
    // The relay needs the window before the logger is published, since another thread may write,
    // and so post, from then on.
    m_relay->SetWindow(m_window.GetHandle());
    rovan::SetApplicationLogger(m_logger);
}

HostLog::~HostLog()
{
    m_relay->Close();
    // Somebody may have set another logger meanwhile, which has to stay.
    if (rovan::GetApplicationLogger() == m_logger)
        rovan::SetApplicationLogger(nullptr);
}
