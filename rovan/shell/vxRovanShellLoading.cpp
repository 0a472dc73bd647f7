/*
 * Hands what the host wants of machines to m_machineLoading and what it wants of jobs to
 * m_programmeLoading. CopyMachineDefinition is the exception: it prepares a changed copy of the
 * machine itself and leaves just the writing to m_machineLoading.
 */
#include <rovan/shell/vxRovanShell.h>

#include <rovan/machine/model/mkdAxis.h>
#include <rovan/shell/loading/vxRovanProcLoadMachineDefinition.h>

#include <algorithm>

void vxRovanShell::LoadMachineDefinition(vxRovanProcLoadMachineDefinition& process)
{
    m_machineLoading.LoadMachineDefinition(process);
}

void vxRovanShell::LoadMachineDefinition(vxIMachineStream& stream, vxIProgressDialogHandler* progress)
{
    // The process is a temporary that lives for this statement only; its results reach the
    // simulation through m_machineLoading.
    vxRovanProcLoadMachineDefinition(stream, &m_machineLoading).Run(progress);
}

void vxRovanShell::SaveMachineDefinition(const misc::vxstring& path)
{
    m_machineLoading.SaveMachineDefinition(path);
}

void vxRovanShell::CopyMachineDefinition(const misc::vxstring& path) const
{
    // The new start values go into a clone, so the loaded machine keeps its own.
    const auto machine = m_core.machine.GetMachineDefinition()->Clone(false);
    // Names and values run in parallel: the value at an index belongs to the name at that index.
    // With no names the loop does nothing, so the first operation isn't asked for, and the machine
    // is written with the initial values it has.
    const auto& [names, start] = m_core.programme->start;
    for (std::size_t index = 0; index < names.size(); ++index)
    {
        // Axes that the first operation names itself keep the machine's initial value. Names that
        // the machine's tree doesn't contain are passed over too, which the lookup below relies
        // on, since it dereferences the result at once.
        const bool isOfJob = m_core.programme->operations->GetOperationAt(0)->axisNames.Find(names[index]).has_value();
        if (isOfJob || !machine->ContainsObjectInTree(names[index], {}))
            continue;
        auto& axis = *rovan::vxRovanMachDef::GetObject<rovan::mkdAxis>(names[index], machine->GetNameMap());
        const double value = start.GetAxisValue(index); // may be rounded to beyond a limit
        // With limits of -90 and 90, a start of 90.0004 becomes 90 through the min, and the max
        // leaves it there; -90.0004 passes the min and becomes -90 through the max.
        axis.SetInitialValue(std::max(std::min(value, axis.GetMaxValue()), axis.GetMinValue()));
    }
    vxIMachineStream stream(path);
    m_machineLoading.WriteMachineDefinition(*machine, stream, rovan::vxV2XMLWriter::Format::Own);
}

void vxRovanShell::NewMachineDefinition()
{
    m_machineLoading.NewMachineDefinition();
}

void vxRovanShell::SetEditMode(bool isOn)
{
    m_machineLoading.SetEditMode(isOn);
}

void vxRovanShell::LoadOperations(const vxRovanOperationsProgramme::Operations& operations, Units units,
                                  const vxRovanSimulation::ToolpathGraphic& graphic, vxIProgressDialogHandler* progress)
{
    m_programmeLoading.LoadOperations(operations, units, graphic, progress);
}

void vxRovanShell::LoadOperationsProgramme(const vxRovanOperationsProgramme& programme,
                                           vxIProgressDialogHandler* progress,
                                           const vxRovanSimulation::ToolpathGraphic& graphic, bool consumesInput)
{
    m_programmeLoading.LoadOperationsProgramme(programme, progress, graphic, consumesInput);
}

void vxRovanShell::LoadSimulation(const vxRovanSimulation& simulation, vxIProgressDialogHandler* progress,
                                  bool consumesInput)
{
    m_programmeLoading.LoadSimulation(simulation, progress, consumesInput);
}

void vxRovanShell::ChangeSelectedStream(std::int32_t stream)
{
    m_programmeLoading.ChangeSelectedStream(stream);
}

bool vxRovanShell::IsStreamValid(std::int32_t stream) const
{
    return m_programmeLoading.IsStreamValid(stream);
}

void vxRovanShell::UpdateCuttingMaterial(const shell::JobMaterial::Meshes& meshes, vxIProgressDialogHandler* progress)
{
    m_programmeLoading.UpdateCuttingMaterial(meshes, progress);
}

misc::vxAutoPointer<vxRovanSimulation> vxRovanShell::GetSimulationSnapshot() const
{
    return m_programmeLoading.GetSimulationSnapshot();
}

void vxRovanShell::BroadcastToolPathLoadedSignal(vxIProgressDialogHandler* progress)
{
    // Has a name so that the request lasts until the signal has gone out; without one it would end
    // on this line.
    const auto request = BeginRequest();
    m_programmeLoading.BroadcastToolPathLoadedSignal(progress);
}

void vxRovanShell::UnloadSimulation()
{
    m_programmeLoading.UnloadSimulation();
}
