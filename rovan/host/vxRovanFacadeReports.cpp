/*
 * Runs the whole job for a report, which is returned as an object or written to a file. Both runs
 * first require the state machine to allow RunSimulation, then leave the work to the shell. The
 * last report can be fetched again, and timings can be copied into a report the host already has.
 */
#include <rovan/host/HostedSimulation.h>
#include <rovan/host/vxRovanFacade.h>
#include <rovan/report/copytimings.h>
#include <rovan/report/vxRovanSimulationReport.h>

using statemachines::StateOperation;

misc::vxAutoPointer<vxRovanSimulationReport>
vxRovanFacade::SimulateAllAndCreateReport(vxIProgressDialogHandler* progress)
{
    const auto simulation = GetSimulation();
    simulation->Require(StateOperation::RunSimulation);
    return simulation->shell.SimulateAllAndCreateReport(progress);
}

void vxRovanFacade::SimulateAllAndWriteReport(const ReportCreatorParametrization& parametrization,
                                              vxIProgressDialogHandler* progress)
{
    const auto simulation = GetSimulation();
    simulation->Require(StateOperation::RunSimulation);
    simulation->shell.SimulateAllAndWriteReport(
        {parametrization.reportPath, parametrization.stockPath, parametrization.tolerance}, progress);
}

void vxRovanFacade::SimulateAllAndWriteReport(const misc::vxstring& path, vxIProgressDialogHandler* progress)
{
    // With a path alone, the stock path stays empty and the tolerance is 0.
    SimulateAllAndWriteReport(ReportCreatorParametrization{path, {}, 0}, progress);
}

misc::vxAutoPointer<vxRovanSimulationReport> vxRovanFacade::GetLastSimulationReport() const
{
    // Asks the member itself and not GetSimulation, so without a simulation the answer is null.
    return m_simulation != nullptr ? m_simulation->shell.GetLastSimulationReport() : nullptr;
}

void vxRovanFacade::UpdateSimulationReport(vxRovanSimulationReport& report)
{
    // Changes the caller's report in place; nothing is simulated for it.
    rovan::report::CopyTimings(GetSimulation()->shell.GetTimings(), report);
}
