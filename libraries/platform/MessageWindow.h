#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>

namespace platform
{

/// Sender and window agree on what the two values mean.
struct Message
{
    std::uint32_t number = 0;
    std::uint64_t first = 0;
    std::uint64_t second = 0;
};

/// Names a window for whoever sends to it: from any thread, and also after the window's end.
class WindowHandle
{
public:
    /// Names no window.
    WindowHandle() = default;

    /// Has the window handle the message, and gives back its answer: nothing when there is no window, or when it goes
    /// away before. The window's own thread calls the handler at once. Any other thread waits for it, and meanwhile
    /// handles what is sent to its own windows. An exception of the handler reaches the sender.
    std::optional<std::int64_t> Send(const Message& message) const;

    /// Leaves the message to the next HandleMessages of the window's thread, whose caller also gets an exception of the
    /// handler.
    void Post(const Message& message) const;

    friend bool operator==(const WindowHandle&, const WindowHandle&) = default;

private:
    friend class MessageQueue;
    friend class MessageWindow;
    friend class WindowTimer;
    struct Window;

    std::shared_ptr<Window> m_window;
};

/// Receives messages on the thread that made it. Nobody sees it.
///
/// The handler may destroy the window, and may itself handle messages while it runs. The thread that made the window
/// destroys it, too, unless that thread has ended.
class MessageWindow
{
public:
    using Handler = std::function<std::int64_t(const Message&)>;

    explicit MessageWindow(Handler handler);
    MessageWindow(const MessageWindow&) = delete;
    MessageWindow& operator=(const MessageWindow&) = delete;
    ~MessageWindow();

    [[nodiscard]] const WindowHandle& GetHandle() const noexcept { return m_handle; }

private:
    WindowHandle m_handle;
};

} // namespace platform
