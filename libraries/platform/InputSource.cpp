#include <platform/InputSource.h>

#include <platform/MessageQueue.h>

namespace platform
{

InputSource::InputSource(int descriptor) : m_descriptor(descriptor)
{
    MessageQueue::OfThisThread()->AddSource(*this, descriptor);
}

InputSource::~InputSource()
{
    MessageQueue::OfThisThread()->RemoveSource(*this, m_descriptor);
}

} // namespace platform
