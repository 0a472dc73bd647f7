#include <rovan/shell/loading/ProgrammeLoading.h>

#include <rovan/shell/core/notbuilt.h>

namespace shell
{

void ProgrammeLoading::LoadOperations(const vxRovanOperationsProgramme::Operations& /*operations*/, Units /*units*/,
                                      const ToolpathGraphic& /*graphic*/, vxIProgressDialogHandler* /*progress*/)
{
    ThrowNotBuilt();
}

void ProgrammeLoading::LoadOperationsProgramme(const vxRovanOperationsProgramme& /*programme*/,
                                               vxIProgressDialogHandler* /*progress*/,
                                               const ToolpathGraphic& /*graphic*/, bool /*consumesInput*/)
{
    ThrowNotBuilt();
}

void ProgrammeLoading::LoadSimulation(const vxRovanSimulation& /*simulation*/, vxIProgressDialogHandler* /*progress*/,
                                      bool /*consumesInput*/)
{
    ThrowNotBuilt();
}

void ProgrammeLoading::ChangeSelectedStream(std::int32_t /*stream*/)
{
    ThrowNotBuilt();
}

void ProgrammeLoading::UpdateCuttingMaterial(const JobMaterial::Meshes& /*meshes*/,
                                             vxIProgressDialogHandler* /*progress*/)
{
    ThrowNotBuilt();
}

void ProgrammeLoading::BroadcastToolPathLoadedSignal(vxIProgressDialogHandler* /*progress*/)
{
    ThrowNotBuilt();
}

void ProgrammeLoading::PutInPlace(std::shared_ptr<Programme> programme)
{
    m_core.position = {};
    m_core.previousOperation = nullptr;
    m_core.hasAppliedHostMove = false;
    m_core.programme = std::move(programme);
    m_core.operationList = opCollection::vxRovanOperationList(m_core.programme->operations);
}

/// All is forgotten before handlers hear of anything, so it doesn't matter what they do or raise.
void ProgrammeLoading::UnloadSimulation()
{
    m_rooms.metrics.SetTicking(false);
    m_core.status = vxRovanSimulationStatus::Stopped;
    m_rooms.collisions.Forget();
    Material& material = m_rooms.material;
    material.replay.Forget();
    material.meshes.Forget();
    material.transfer.Forget();
    material.clamping.Forget();
    material.job.Forget();
    material.equipment.Forget();
    m_rooms.toolPoint.Forget();
    PutInPlace(std::make_shared<Programme>(&m_rooms.metrics));
    m_rooms.metrics.Forget();
    m_rooms.motion.Forget();
    m_rooms.motion.ResetGeometryTransforms();
    m_rooms.view.Forget();
    material.equipment.RemoveMountedObjects();
    if (m_core.machine.GetMachineDefinition())
        m_machineLoading.UpdatePostingData();
}

bool ProgrammeLoading::IsStreamValid(std::int32_t /*stream*/) const
{
    ThrowNotBuilt();
}

misc::vxAutoPointer<vxRovanSimulation> ProgrammeLoading::GetSimulationSnapshot() const
{
    ThrowNotBuilt();
}

} // namespace shell
