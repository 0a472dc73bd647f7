#pragma once

#include <rovan/shell/position/Navigation.h>

#include <misc/core/Attempts.h>

class vxRovanSimulationReport;

namespace shell
{

/// Runs the simulation, pauses it, and takes it back to its start.
class Running
{
public:
    using Report = misc::vxAutoPointer<vxRovanSimulationReport>;

    /// Empty for no file.
    struct ReportFiles
    {
        misc::vxstring report;
        misc::vxstring stock; ///< of what is left: an STL file for "stl", as vxIRovanVerification saves it for "wp"
        double tolerance = 0; ///< of the STL file
    };

    Running(Core& core, const Navigation::Rooms& rooms, Navigation& navigation)
        : m_core(core), m_rooms(rooms), m_navigation(navigation)
    {
    }

    /// The first run that other programs drive starts anew, and has a report: see GetLastReport.
    /// @param stopsAtProgramStops whether stops of the programme pause the simulation
    void RunSimulation(bool stopsAtProgramStops);
    /// Pauses at the next step.
    /// @throws misc::vxException "Accessing VX_NULL pointer" while there is no controller
    void PauseSimulation();

    /// All is as after the load: a second run equals the first. The status stays.
    /// @throws what keeps a stock from being cut, when all else has started again
    void RestartSimulation() { Restart().Finish(); }
    /// The same.
    /// @returns that error, for those who go on without the stock
    [[nodiscard]] misc::Attempts Restart();

    /// To where the programme starts, if that isn't its first move. What lies between is simulated.
    void GoToProgrammeInitialPosition();
    void AnnounceLoadWarnings();

    /// See vxRovanReportCreator. Tells the handlers of the report.
    /// @throws exceptions::vxRovanException also while another one is being made
    Report SimulateAllAndCreateReport(vxIProgressDialogHandler* progress);
    /// Then goes back to the start. When only the stock is wanted, collisions aren't looked for, also not later.
    /// @throws rovan::vxMachineSimulatorException when the report can't be written
    void SimulateAllAndWriteReport(const ReportFiles& files, vxIProgressDialogHandler* progress);
    /// Null when there is none. That of a run which goes on fills up on the way.
    [[nodiscard]] const Report& GetLastReport() const noexcept { return m_lastReport; }

private:
    bool PrepareAutomatedRun();
    void ReturnToStart(const Programme& programme);
    [[nodiscard]] misc::Attempts AnnounceRestart();
    void AnnounceFirstOperation(const Programme& programme);
    [[nodiscard]] Report SimulateAll(vxIProgressDialogHandler* progress, const std::function<void()>& atEnd);
    void RenewStocks();
    void PrepareFiles(const ReportFiles& files);
    void SaveStocks(const ReportFiles& files);

    Core& m_core;
    Navigation::Rooms m_rooms;
    Navigation& m_navigation;
    Report m_lastReport;
    bool m_isReporting = false;
    bool m_reportsAutomatedRun = true; ///< until there was one
};

} // namespace shell
