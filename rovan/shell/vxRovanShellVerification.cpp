#include <rovan/shell/vxRovanShell.h>

#include <rovan/control/vxRovanAutomaticRenderingGuard.h>
#include <rovan/notify/NotificationLevel.h>
#include <rovan/shell/collision/tooltolerance.h>
#include <rovan/shell/view/FrozenViews.h>

// How the simulation serves its verification: see rovan::VerifiedSimulation.

rovan::VerifiedSimulation::Tolerances vxRovanShell::GetTolerances() const
{
    const shell::Settings& settings = m_core.settings;
    const double factor = m_core.GetLengthFactor();
    return {.stl = settings.stlTolerance * factor,
            .target = settings.targetTolerance * factor,
            .targetOffset = settings.targetOffset * factor,
            .collision = m_collisions.GetCollisionDetectionTolerance()};
}

bool vxRovanShell::IsProximityDetectionEnabled() const
{
    return m_collisions.IsProximityDetectionEnabled();
}

vxRovanProximityDetectionParameters vxRovanShell::GetToolPartsSafetyDistances() const
{
    return shell::ScaleSafetyDistances(m_core, m_collisions.GetToolPartsSafetyDistances());
}

const std::vector<opCollection::MultiplexedMoveDescriptor>& vxRovanShell::GetStreamMoves() const
{
    return m_core.programme->streamMoves;
}

vxRovanShell::Point vxRovanShell::GetToolOffset(const misc::vxstring& tool) const
{
    const auto& offsets = m_material.equipment.GetToolOffsets();
    const auto found = offsets.find(tool);
    return found != offsets.end() ? found->second : Point();
}

void vxRovanShell::StepToNextMove()
{
    m_navigation.GoToNextMove();
}

void vxRovanShell::ReturnTo(const SimulationPosition& position)
{
    m_navigation.ReturnTo(position);
}

void vxRovanShell::MakeCatchUp(const std::function<void()>& walk)
{
    const vxRovanAutomaticRenderingGuard changesWait(*this, false);
    const auto noChecks = shell::CollisionControlOff(m_collisions);
    const NotificationLevel audience(m_core.dispatcher, NotificationLevel::Audience::Verification);
    const shell::FrozenViews lastFrame(m_view);
    const auto halt = shell::Change(m_core.status, vxRovanSimulationStatus::Stopped);
    walk();
}

void vxRovanShell::RunInternalProcess(vxIProgressProcess& process)
{
    m_core.facade.RunInternalProcess(process);
}

void vxRovanShell::RewindMaterial()
{
    m_material.Rewind();
}

void vxRovanShell::SetMesh(const misc::vxAutoPointer<rovan::mkdPolygonalGeometry>& part, const Mesh& mesh)
{
    m_material.meshes.SetMesh(part, mesh);
}

void vxRovanShell::ShowCutStock(const rovan::mkdStockGeometry& stock, const Mesh& mesh)
{
    m_material.meshes.ShowCutStock(
        rovan::vxRovanMachDef::GetObject<rovan::mkdStockGeometry>(stock.GetName(), m_core.processor.GetObjectMap()),
        mesh);
}

vxRovanShell::Mesh vxRovanShell::GetUncutMesh(const rovan::mkdStockGeometry& stock) const
{
    return m_material.meshes.GetUncutMesh(stock);
}

void vxRovanShell::ShowUncutStock(const rovan::mkdStockGeometry& stock)
{
    if (m_core.processor.GetObjectMap().contains(stock.GetName())) // else the machine shows it no more
        m_material.meshes.ShowUncutStock(rovan::vxRovanMachDef::GetObject<rovan::mkdStockGeometry>(
            stock.GetName(), m_core.processor.GetObjectMap()));
}

void vxRovanShell::UpdateStockGraphics(const rovan::mkdStockGeometry& stock)
{
    m_view.UpdateObjectGraphics(stock);
}

void vxRovanShell::ShowChunk(const rovan::mkdStockGeometry& chunk, const rovan::mkdStockGeometry& stock)
{
    m_view.AddObjectGraphics(chunk);
    m_view.SetObjectVisualState(chunk, m_view.GetObjectVisualState(stock));
}

void vxRovanShell::HideChunk(const rovan::mkdStockGeometry& chunk)
{
    m_view.RemoveObjectGraphics(chunk);
}

void vxRovanShell::AddInformationProvider(mmedia::vxOpenGLSceneSheetFeeder& feeder)
{
    m_view.AddInformationProvider(feeder);
}

void vxRovanShell::RemoveInformationProvider(mmedia::vxOpenGLSceneSheetFeeder& feeder)
{
    m_view.RemoveInformationProvider(feeder);
}
