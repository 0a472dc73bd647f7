/*
 * Passes each call on to the MessageQueue of the calling thread, which does the work; what Wait
 * returns comes back through Use.
 */
#include <platform/messages.h>

#include <platform/MessageQueue.h>

namespace platform
{

void HandleMessages()
{
    MessageQueue::Use([](MessageQueue& queue) { queue.HandleWaiting(); });
}

bool WaitForMessages(std::optional<std::chrono::milliseconds> limit)
{
    return MessageQueue::Use([&](MessageQueue& queue) { return queue.Wait(limit); });
}

int GetMessageDescriptor()
{
    return MessageQueue::OfThisThread()->GetDescriptor().Get();
}

} // namespace platform
