/*
 * Passes events of the simulation on to the toolpaths of the manager: contacts and checked moves
 * become marks, while restarts and changes of operation renew what is shown. Each step runs in its
 * own LogErrors, so a failure in one does not keep the next from running.
 */
#include <rovan/toolpath/vxToolpathGraphicPluginNotificationHandler.h>

#include <rovan/messages/LogErrors.h>
#include <rovan/toolpath/markmoves.h>

namespace tpgraphic
{

using rovan::LogErrors;
using Handler = vxToolpathGraphicPluginNotificationHandler;

// The operation is not needed, because the position of the move together with the fraction tells
// where the mark belongs.
void Handler::OnCollisionEvent(const vxRovCollisionEvent& event, OperationIterator /*operation*/, MoveIterator move,
                               const double& fraction)
{
    constexpr auto Mark = ContactMarks::Mark::Collision;
    LogErrors([&] { MarkContact(m_manager.GetToolpaths(), m_simulation, event, move.GetPosition(), fraction, Mark); });
}

void Handler::OnProximityEvent(const vxRovProximityEvent& event, OperationIterator /*operation*/, MoveIterator move,
                               const double& fraction)
{
    constexpr auto Mark = ContactMarks::Mark::Proximity;
    LogErrors([&] { MarkContact(m_manager.GetToolpaths(), m_simulation, event, move.GetPosition(), fraction, Mark); });
}

void Handler::OnChangedToolPathPosition()
{
    LogErrors([this] { MarkCheckedMove(m_manager.GetToolpaths(), m_simulation); });
}

void Handler::OnChangedOperation()
{
    // Renewed first, so that the highlight falls on the toolpaths of the new operation. If
    // renewing fails, highlighting is still tried.
    LogErrors([this] { m_manager.Renew(); });
    LogErrors([this] { m_manager.HighlightCurrentOperation(); });
}

void Handler::OnRestart()
{
    // Marks belong to the run that has ended, so they go before the toolpaths are renewed.
    LogErrors([this] { ClearMarks(m_manager.GetToolpaths()); });
    LogErrors([this] { m_manager.Renew(); });
}

void Handler::OnPickToolpathPoint(const cadcam::vxTPoint3d<float>& first, const cadcam::vxTPoint3d<float>& second)
{
    // Whether a move was hit is of no interest here. Errors of the search have been shown to the
    // user by then, so only what escapes PickToolpathPoint gets to the log.
    LogErrors([&] { m_manager.PickToolpathPoint(first, second); });
}

} // namespace tpgraphic
