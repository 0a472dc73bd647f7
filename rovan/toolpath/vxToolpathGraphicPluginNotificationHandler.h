#pragma once

#include <rovan/notify/vxRovanPluginNotificationHandler.h>
#include <rovan/toolpath/vxToolpathCoreManager.h>

namespace tpgraphic
{

/// Keeps toolpaths up to date with the simulation: marks the moves that were looked at, with what has touched there,
/// and follows restarts, changes of the operation and what users pick.
///
/// It is to hear all runs, also those that nobody else watches. Whatever goes wrong here goes to the log, for the
/// handlers after it must hear of contacts all the same.
class vxToolpathGraphicPluginNotificationHandler final : public vxRovanPluginNotificationHandler
{
public:
    /// Both live as long as it is to hear anything.
    vxToolpathGraphicPluginNotificationHandler(vxToolpathCoreManager& manager, SteppedSimulation& simulation) noexcept
        : m_manager(manager), m_simulation(simulation)
    {
    }

    void OnCollisionEvent(const vxRovCollisionEvent& event, OperationIterator operation, MoveIterator move,
                          const double& fraction) override;
    void OnProximityEvent(const vxRovProximityEvent& event, OperationIterator operation, MoveIterator move,
                          const double& fraction) override;
    void OnChangedToolPathPosition() override;
    void OnChangedOperation() override;
    void OnRestart() override;
    void OnPickToolpathPoint(const cadcam::vxTPoint3d<float>& first, const cadcam::vxTPoint3d<float>& second) override;

private:
    vxToolpathCoreManager& m_manager;
    SteppedSimulation& m_simulation;
};

} // namespace tpgraphic
