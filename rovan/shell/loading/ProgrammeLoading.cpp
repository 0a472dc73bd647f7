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

void ProgrammeLoading::UnloadSimulation()
{
    ThrowNotBuilt();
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
