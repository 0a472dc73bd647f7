#include <platform/MessageWindow.h>

#include <platform/MessageQueue.h>

namespace platform
{

std::optional<std::int64_t> WindowHandle::Send(const Message& message) const
{
    return m_window ? m_window->queue->SendTo(m_window, message) : std::nullopt;
}

void WindowHandle::Post(const Message& message) const
{
    if (!m_window)
        return;
    const MessageQueue::Lock lock(messageLock);
    m_window->queue->PostTo(m_window, message);
}

MessageWindow::MessageWindow(Handler handler)
{
    m_handle.m_window = std::make_shared<WindowHandle::Window>(MessageQueue::OfThisThread(),
                                                               std::make_shared<const Handler>(std::move(handler)));
}

MessageWindow::~MessageWindow()
{
    std::shared_ptr<const Handler> handler; // goes after the lock, with whatever it holds
    const MessageQueue::Lock lock(messageLock);
    handler.swap(m_handle.m_window->handler);
    m_handle.m_window->queue->RemoveWindow(m_handle.m_window);
}

} // namespace platform
