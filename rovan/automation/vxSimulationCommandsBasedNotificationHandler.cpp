#include <rovan/automation/vxSimulationCommandsBasedNotificationHandler.h>

#include <rovan/messages/vxIProgressHandlerBase.h>

namespace rovan
{

void vxSimulationCommandsBasedNotificationHandler::OnInternalProcessStarted()
{
    ++m_processCount;
}

void vxSimulationCommandsBasedNotificationHandler::OnInternalProcessProgressUpdate(vxIProgressHandlerBase* progress)
{
    if (m_isAbortRequested && progress != nullptr && !progress->IsAborted())
        progress->SetAborted(true);
}

void vxSimulationCommandsBasedNotificationHandler::OnInternalProcessEnded()
{
    if (m_processCount > 0) // it may have begun before this handler heard anything
        --m_processCount;
    if (m_processCount == 0)
        m_isAbortRequested = false; // the next one hasn't been asked to
}

void vxSimulationCommandsBasedNotificationHandler::OnShutdown()
{
    m_hasSimulationEnded = true;
}

} // namespace rovan
