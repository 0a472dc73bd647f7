/*
 * Answers what the loading of machines asks through MachineUser, which m_machineLoading got in the
 * constructor. Most of it goes on to the view, the collisions and the motion. The scripts are
 * shared through m_core.scripts: InstallMovePreprocessors sets or clears them, and OnMachineLoaded
 * and AdoptMachine use them if there are any.
 */
#include <rovan/shell/vxRovanShell.h>

#include <rovan/control/vxRovanAutomaticRenderingGuard.h>
#include <rovan/machine/model/mkdPolygonalGeometry.h>
#include <rovan/machine/scripts/MachineScripts.h>

namespace
{

// Wraps the guard as a MachineUser::Scope, so that the guard lasts until the caller of HoldPicture
// drops the pointer.
struct HeldPicture final : MachineUser::Scope
{
    explicit HeldPicture(RenderedSimulation& simulation) : guard(simulation, false) {}

    vxRovanAutomaticRenderingGuard guard;
};

} // namespace

std::unique_ptr<MachineUser::Scope> vxRovanShell::HoldPicture()
{
    return std::make_unique<HeldPicture>(*this);
}

void vxRovanShell::ForgetMachine()
{
    m_collisions.ForgetMachine();
    m_view.ForgetMachine();
    m_motion.Forget();
}

void vxRovanShell::SetMachineMatrix(const rovan::vxRovanMachDef::Matrix& matrix)
{
    m_view.SetMachineMatrix(matrix);
}

bool vxRovanShell::ChecksCollisions() const
{
    return m_collisions.IsCollisionCheckingActive();
}

void vxRovanShell::TakeCollisionGroups(const Definition& machine)
{
    m_collisions.TakeMachine(machine);
}

void vxRovanShell::InstallMovePreprocessors(const std::vector<rovan::vxPreprocessorRecord>& scripts)
{
    // Goes first, so that neither the early return nor a script that fails to be read leaves the
    // former machine's scripts in force.
    m_core.scripts.reset();
    if (scripts.empty() || !m_core.settings.runsMachineScripts)
        return;
    // Kept for the comparison below: if the machine has changed by then, these scripts are dropped
    // and m_core.scripts stays as the other loading left it.
    const auto machine = m_core.machine.GetMachineDefinition();
    const auto read = std::make_shared<rovan::MachineScripts>(scripts);
    if (m_core.machine.GetMachineDefinition() == machine) // handlers may load another one while scripts run
        m_core.scripts = read;
}

void vxRovanShell::OnMachineLoaded(AxisValues& values)
{
    if (const auto scripts = m_core.scripts)
        scripts->OnMachineLoaded(values);
}

void vxRovanShell::AdoptMachine()
{
    if (m_core.scripts)
        m_core.scripts->SetUnits(m_core.machine.GetUnits());
    m_motion.RefreshAxisTable();
    m_view.AdoptMachine();
}

void vxRovanShell::OnMeshReplaced(rovan::mkdPolygonalGeometry& part, bool /*hadShape*/)
{
    // Done whether or not the part had a shape before.
    m_view.UpdateObjectGraphics(part);
    m_collisions.RefreshObject(part.GetName());
}

void vxRovanShell::OnObjectRenamed(const misc::vxstring& oldName, const misc::vxstring& newName)
{
    m_view.RenameObject(oldName, newName);
    m_collisions.RenameObject(oldName, newName);
}
