#include <platform/messages.h>

#include <platform/MessageQueue.h>

namespace platform
{

void HandleMessages()
{
    MessageQueue::OfThisThread()->HandleWaiting();
}

bool WaitForMessages(std::optional<std::chrono::milliseconds> limit)
{
    return MessageQueue::OfThisThread()->Wait(limit);
}

int GetMessageDescriptor()
{
    return MessageQueue::OfThisThread()->GetDescriptor().Get();
}

} // namespace platform
