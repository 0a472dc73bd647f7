#pragma once

#include <misc/messages/vxLogger.h>

#include <platform/MessageWindow.h>

#include <functional>
#include <memory>

class vxRovanNotificationDispatcher;

/// The application's log while there is a simulation: its lines go to the notification handlers.
///
/// Any thread may write, but handlers are called only on the one that made this object. What others write waits until
/// that handles its messages, or writes itself.
class HostLog
{
public:
    /// Whoever has it keeps the dispatcher alive. A handler may destroy the simulation while it is told of a line.
    using Keeper = std::function<std::shared_ptr<const void>()>;

    /// @param dispatcher must live longer
    HostLog(const vxRovanNotificationDispatcher& dispatcher, const Keeper& keeper);
    HostLog(const HostLog&) = delete;
    HostLog& operator=(const HostLog&) = delete;
    /// What still waits is lost.
    ~HostLog();

private:
    class Relay;

    const std::shared_ptr<Relay> m_relay; ///< writers may still have the log when this object has gone
    const platform::MessageWindow m_window;
    const misc::vxAutoPointer<misc::vxLogger> m_logger;
};
