#include <platform/InputSource.h>

#include <platform/MessageQueue.h>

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

bool IsInputWaiting(std::uint32_t kinds)
{
    return MessageQueue::OfThisThread()->IsInputWaiting(kinds);
}

} // namespace platform
