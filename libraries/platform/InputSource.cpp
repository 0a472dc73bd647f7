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

} // namespace platform
