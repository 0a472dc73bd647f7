#pragma once

#include <rovan/notify/vxRovanPluginNotificationHandler.h>

class SteppedSimulation;

/// Hears what concerns the controller. The simulation gives it to the dispatcher before any other handler.
class vxRovanSimulationControllerNotificationHandler final : public vxRovanPluginNotificationHandler
{
public:
    /// @param simulation must live longer
    explicit vxRovanSimulationControllerNotificationHandler(SteppedSimulation& simulation) noexcept
        : m_simulation(simulation)
    {
    }

    void OnBeginRestart() override;
    /// In runs that nobody watches, the standard output shows the log.
    void OnLog(const misc::vxstring& text) override;

private:
    SteppedSimulation& m_simulation;
};
