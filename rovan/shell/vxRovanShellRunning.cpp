/*
 * Starts, pauses and restarts the simulation, runs it as a whole for a report, and sets its pace.
 * Restarting, reporting, ticking and changing the metrics happen within a request, whereas
 * running, pausing and setting the speed are passed on without one.
 */
#include <rovan/shell/vxRovanShell.h>

void vxRovanShell::RunSimulation(bool stopsAtProgramStops)
{
    m_running.RunSimulation(stopsAtProgramStops);
}

void vxRovanShell::PauseSimulation()
{
    m_running.PauseSimulation();
}

void vxRovanShell::RestartSimulation()
{
    const auto request = BeginRequest();
    m_running.RestartSimulation();
}

misc::vxAutoPointer<vxRovanSimulationReport>
vxRovanShell::SimulateAllAndCreateReport(vxIProgressDialogHandler* progress)
{
    // Held in a local variable, the request stays open until the whole simulation has run and the
    // report has been made.
    const auto request = BeginRequest();
    return m_running.SimulateAllAndCreateReport(progress);
}

void vxRovanShell::SimulateAllAndWriteReport(const shell::Running::ReportFiles& files,
                                             vxIProgressDialogHandler* progress)
{
    const auto request = BeginRequest();
    m_running.SimulateAllAndWriteReport(files, progress);
}

void vxRovanShell::Tick()
{
    const auto request = BeginRequest();
    m_metrics.Tick();
}

std::shared_ptr<vxRovanSimulationController> vxRovanShell::GetSimulationController()
{
    return m_metrics.GetSimulationController();
}

void vxRovanShell::SetSimulationMetrics(Metrics metrics)
{
    const auto request = BeginRequest();
    m_metrics.SetSimulationMetrics(metrics);
}

void vxRovanShell::SetSimulationSpeed(std::int16_t speed)
{
    m_metrics.SetSimulationSpeed(speed);
}
