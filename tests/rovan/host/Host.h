#pragma once

#include <rovan/host/vxRovanFacade.h>

#include <platform/messages.h>

#include <tests/rovan/shell/Simulation.h>

namespace tests
{

/// A program that uses the component, with a listener and, if it names one, a sample machine.
class Host final
{
public:
    /// @param window for the picture; 0 for none
    explicit Host(const std::string& machine = {}, const vxRovanStartUpParams& params = WithoutChecks(),
                  vxRovanFacade::Window window = 0)
        : facade(*vxRovanFacade::Create(window, params, 0))
    {
        facade.RegisterNotificationHandler(misc::Borrow<vxRovanPluginNotificationHandler>(&listener));
        if (!machine.empty())
            facade.LoadMachineDefinition(GetMachineFile(machine), nullptr);
        listener.Take();
    }
    Host(const Host&) = delete;
    Host& operator=(const Host&) = delete;
    ~Host() { vxRovanFacade::Destroy(); }

    [[nodiscard]] static misc::vxstring GetMachineFile(const std::string& machine)
    {
        const auto file = DataFile("../samples/machines/" + machine + "/" + machine + ".xml");
        return misc::vxFileName(file.string(), false).GetFullPath();
    }

    void Load(const SampleJob& job)
    {
        facade.LoadOperations(MakeOperations(job), measures::vxUnitsFactory::Metric, nullptr, nullptr);
    }

    /// Until the simulation runs no more.
    /// @returns false when that takes too long
    bool HandleMessages()
    {
        using namespace std::chrono_literals;
        const auto end = std::chrono::steady_clock::now() + 60s;
        while (facade.GetSimulationStatus() == vxRovanSimulationStatus::Running)
        {
            if (std::chrono::steady_clock::now() > end)
                return false;
            platform::WaitForMessages(100ms);
            platform::HandleMessages();
        }
        return true;
    }

    Listener listener;
    vxRovanFacade& facade;
};

} // namespace tests
