/*
 * Passes a flag between two threads under one lock: a Signal before Wait leaves m_done set, a
 * later one finds the queue to wake.
 */
#include <platform/Completion.h>

#include <platform/MessageQueue.h>

namespace platform
{

void Completion::Signal()
{
    const MessageQueue::Lock lock(messageLock);
    m_done = true;
    if (m_waiting)
        m_waiting->Wake();
}

void Completion::Wait()
{
    const auto queue = MessageQueue::OfThisThread();
    MessageQueue::Lock lock(messageLock);
    m_waiting = queue;
    queue->HandleSentUntil(lock, m_done);
}

} // namespace platform
