#pragma once

#include <rovan/automation/vxSimulationCommandsProcessingService.h>

#include <memory>

namespace rovan
{

/// Lets other programs drive the simulation while the host runs: carries out what they write into a command file, twice
/// a second (see vxSimulationCommandsProcessingService).
///
/// All of it happens on the thread that made this object, while that thread handles its messages. Commands wait for
/// long processes such as loading, which are asked to end when the file changes. What goes wrong is written to the log;
/// the commands after it wait until the file changes again.
class ROVAN_API vxCommandFileWatcherBasedSimulationController
{
public:
    /// @param fileName without a folder it lies beside the host's program
    /// @throws misc::vxException "Simulation commands file not found"
    vxCommandFileWatcherBasedSimulationController(const misc::vxstring& fileName, vxRovanFacade& facade);
    vxCommandFileWatcherBasedSimulationController(const vxCommandFileWatcherBasedSimulationController&) = delete;
    vxCommandFileWatcherBasedSimulationController&
    operator=(const vxCommandFileWatcherBasedSimulationController&) = delete;
    ~vxCommandFileWatcherBasedSimulationController();

    void AddCommand(const misc::vxstring& keyword, misc::vxAutoPointer<vxSimulationCommandProcessor> processor);

    /// Runs from the start on. What is written while it is off is carried out once it is on again.
    void EnableTimer(bool isOn);
    [[nodiscard]] bool IsTimerEnabled() const noexcept;

private:
    class Watch;

    std::shared_ptr<Watch> m_watch; ///< a command may end this object
};

} // namespace rovan
