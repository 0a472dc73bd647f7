/*
 * Carries a whole simulation, machine and job together, to a path and back. Saving copies the
 * machine definition into a temporary folder and hands it over with a snapshot of the shell.
 * Loading puts the machine in first, if there is one, and then the job.
 */
#include <rovan/host/HostedSimulation.h>
#include <rovan/host/vxRovanFacade.h>
#include <rovan/machine/v2xml/vxIMachineStream.h>
#include <rovan/messages/applicationlog.h>
#include <rovan/simulationfile/WholeSimulation.h>

#include <misc/files/vxFileName.h>

void vxRovanFacade::SaveSimulation(const misc::vxstring& path)
{
    rovan::WriteToLog(u"vxRovanFacade::SaveSimulation");
    const auto simulation = GetSimulation();
    simulation->Require(statemachines::StateOperation::SaveAsExe);
    vxRovanShell& shell = simulation->shell;
    const misc::vxstring name = misc::vxFileName(shell.GetMachineDefinitionHolder().GetFileName(), false).GetName();
    // Has to outlive SaveWholeSimulation, which gets the path of a file in this folder.
    const TemporaryFolder folder;
    // The name "mill" gives mill.xml in the folder, an empty name gives machine.xml.
    const misc::vxstring machine = folder.GetPath() + (name.empty() ? misc::vxstring(u"machine") : name) + u".xml";
    shell.CopyMachineDefinition(machine);
    SaveWholeSimulation(*shell.GetSimulationSnapshot(shell::SnapshotStocks::AsTheyCame), machine, path);
}

void vxRovanFacade::LoadSimulation(const misc::vxstring& path, vxIProgressDialogHandler* progress)
{
    WholeSimulation whole = LoadWholeSimulation(path);
    if (whole.machine)
    {
        vxIMachineStream stream(*whole.machine);
        LoadMachineDefinition(&stream, progress);
        const auto simulation = GetSimulation();
        if (simulation->shell.GetMachineDefinitionHolder().GetFileName() == *whole.machine) // a handler may have
            simulation->machineFolder = whole.folder;                                       // brought another one
    }
    // The loaded data is local and isn't used again, so the loader may consume it.
    LoadSimulationConsumingInputForMemoryOccupancyMinimization(whole.simulation, progress, {});
}
