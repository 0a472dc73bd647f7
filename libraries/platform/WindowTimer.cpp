/*
 * Keeps a shared timer record enrolled with the queue of the window it serves. After construction
 * the record is changed here only under messageLock.
 */
#include <platform/WindowTimer.h>

#include <platform/MessageQueue.h>

namespace platform
{

WindowTimer::WindowTimer(const WindowHandle& window, const Message& message, std::chrono::milliseconds period,
                         Overlap overlap)
    : m_state(std::make_shared<State>(message, overlap, period))
{
    SetWindow(window);
}

WindowTimer::~WindowTimer()
{
    // An empty handle takes the timer out of its queue without entering another.
    SetWindow({});
}

void WindowTimer::Start()
{
    const MessageQueue::Lock lock(messageLock);
    m_state->running = true;
    m_state->BeginPeriod();
    m_state->Announce();
}

void WindowTimer::Stop()
{
    const MessageQueue::Lock lock(messageLock);
    m_state->running = false;
    m_state->Announce();
}

void WindowTimer::SetWindow(const WindowHandle& window)
{
    const MessageQueue::Lock lock(messageLock);
    // The record still names the old queue here, so the removal must come before the assignment
    // below.
    if (m_state->window)
        m_state->window->queue->RemoveTimer(m_state);
    m_state->window = window.m_window;
    if (m_state->window)
        m_state->window->queue->AddTimer(m_state);
}

void WindowTimer::SetPeriod(std::chrono::milliseconds period)
{
    const MessageQueue::Lock lock(messageLock);
    m_state->period = period;
}

} // namespace platform
