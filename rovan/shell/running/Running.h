#pragma once

#include <rovan/shell/position/Navigation.h>

class vxRovanSimulationReport;

namespace shell
{

/// Runs the simulation, pauses it, and takes it back to its start.
class Running
{
public:
    using Report = misc::vxAutoPointer<vxRovanSimulationReport>;

    Running(Core& core, const Navigation::Rooms& rooms, Navigation& navigation)
        : m_core(core), m_rooms(rooms), m_navigation(navigation)
    {
    }

    /// The first run that other programs drive starts anew, and has a report: see GetLastReport.
    /// @param stopsAtProgramStops whether stops of the programme pause the simulation
    void RunSimulation(bool stopsAtProgramStops);
    /// At the next step.
    /// @throws misc::vxException "Accessing VX_NULL pointer" while there is no controller
    void PauseSimulation();

    /// All is as after the load: a second run equals the first. The status stays.
    void RestartSimulation();

    /// To where the programme starts, if that isn't its first move. What lies between is simulated.
    void GoToProgrammeInitialPosition();
    void AnnounceLoadWarnings();

    /// See vxRovanReportCreator. Tells the handlers of the report.
    /// @throws exceptions::vxRovanException also while another one is being made
    Report SimulateAllAndCreateReport(vxIProgressDialogHandler* progress);
    /// Then goes back to the start.
    /// @param path empty for no file
    /// @throws rovan::vxMachineSimulatorException when the file can't be written
    void SimulateAllAndWriteReport(const misc::vxstring& path, vxIProgressDialogHandler* progress);
    /// Null when there is none. That of a run which goes on fills up on the way.
    [[nodiscard]] const Report& GetLastReport() const noexcept { return m_lastReport; }

private:
    bool PrepareAutomatedRun();
    void ReturnToStart(const Programme& programme);
    void AnnounceRestart();
    void AnnounceFirstOperation(const Programme& programme);

    Core& m_core;
    Navigation::Rooms m_rooms;
    Navigation& m_navigation;
    Report m_lastReport;
    bool m_isReporting = false;
    bool m_reportsAutomatedRun = true; ///< until there was one
};

} // namespace shell
