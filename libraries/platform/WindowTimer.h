#pragma once

#include <platform/MessageWindow.h>

#include <chrono>
#include <memory>

namespace platform
{

/// Sends a window the same message again and again, from within the HandleMessages of the window's thread.
///
/// No thread stands behind it, and messages never pile up: what was missed is left out. Each member may be called from
/// any thread and from the window's handler, and none of them waits.
class WindowTimer
{
public:
    enum class Overlap
    {
        None,   ///< a period begins when the window has handled the message before
        Allowed ///< periods run on, so a handler that handles messages itself may be called again meanwhile
    };

    /// Not started yet.
    WindowTimer(const WindowHandle& window, const Message& message, std::chrono::milliseconds period, Overlap overlap);
    WindowTimer(const WindowTimer&) = delete;
    WindowTimer& operator=(const WindowTimer&) = delete;
    ~WindowTimer();

    /// The first message comes after a whole period.
    void Start();

    /// Called on the window's thread, no further message comes.
    void Stop();

    void SetWindow(const WindowHandle& window);

    /// Holds from the next period on. With 0 there is a message in each HandleMessages.
    void SetPeriod(std::chrono::milliseconds period);

private:
    friend class MessageQueue;
    struct State;

    std::shared_ptr<State> m_state;
};

} // namespace platform
