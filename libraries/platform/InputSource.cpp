/*
 * Registers an input source with the message queue of the thread that makes it, for as long as the
 * source lives, and passes questions about waiting messages and input on to a queue.
 */
#include <platform/InputSource.h>

#include <platform/MessageQueue.h>
#include <platform/file.h>

#include <fcntl.h>
#include <sys/eventfd.h>
#include <unistd.h>

namespace platform
{

InputSource::InputSource(int descriptor) : m_queue(MessageQueue::OfThisThread()), m_descriptor(descriptor)
{
    m_queue->AddSource(*this);
}

InputSource::~InputSource()
{
    m_queue->RemoveSource(*this);
}

void Silence(int descriptor) noexcept
{
    const File silence(eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK));
    // The number stays valid but now stands for an event whose count remains 0.
    dup3(silence.GetDescriptor(), descriptor, O_CLOEXEC);
}

bool MayInputCome()
{
    return MessageQueue::Use([](const MessageQueue& queue) { return queue.MayInputCome(); });
}

bool AreMessagesWaiting()
{
    return MessageQueue::Use([](const MessageQueue& queue) { return queue.HasMail(); });
}

bool IsInputWaiting(std::uint32_t kinds)
{
    return MessageQueue::Use([&](MessageQueue& queue) { return queue.IsInputWaiting(kinds); });
}

} // namespace platform
