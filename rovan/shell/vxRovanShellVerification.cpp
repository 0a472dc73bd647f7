/*
 * Gives the verification what it needs from the simulation: tolerances, safety distances, moves
 * and tool offsets, and a way to catch up without side effects on what is shown. Lengths from the
 * settings are scaled by the length factor of the core on their way out. MakeCatchUp runs a walk
 * given by its caller while several scopes hold back rendering and checks.
 */
#include <rovan/shell/vxRovanShell.h>

#include <rovan/control/vxRovanAutomaticRenderingGuard.h>
#include <rovan/notify/NotificationLevel.h>
#include <rovan/shell/collision/tooltolerance.h>
#include <rovan/shell/view/FrozenViews.h>

#include <misc/core/ValueScope.h>

// How the simulation serves its verification: see rovan::VerifiedSimulation.

rovan::VerifiedSimulation::Tolerances vxRovanShell::GetTolerances() const
{
    const shell::Settings& settings = m_core.settings;
    const double factor = m_core.GetLengthFactor();
    // With a factor of 2, an stl tolerance of 0.1 is given as 0.2. The collision tolerance is
    // passed on as the collisions report it, without the factor.
    return {.stl = settings.stlTolerance * factor,
            .target = m_core.GetTargetTolerance() * factor,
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
    // A tool without an entry gets a default Point, not an error.
    return found != offsets.end() ? found->second : Point();
}

void vxRovanShell::MakeCatchUp(const std::function<void()>& walk)
{
    // These scopes end in reverse order, also when the walk throws: the status goes first,
    // automatic rendering last.
    const vxRovanAutomaticRenderingGuard changesWait(*this, false);
    const auto noChecks = shell::CollisionControlOff(m_collisions);
    const NotificationLevel audience(m_core.dispatcher, NotificationLevel::Audience::Verification);
    const shell::FrozenViews lastFrame(m_view);
    const misc::ValueScope halt(m_core.status, vxRovanSimulationStatus::Stopped);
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
