/*
 * Builds the simulation, ties it to window, picture and verification, and passes on what the
 * kinematics processor tells. The constructor links the rooms through the shared m_core, and
 * AttachGUI then makes the simulation a plugin of the processor, which is how the OnBefore,
 * OnAfter and OnObject calls get here. Those calls only hand on to the view, the material, the
 * verification and the collisions. The destructor cuts the outside links before the rooms go.
 */
#include <rovan/shell/vxRovanShell.h>

#include <rovan/control/modes/vxRovanSimulationControllerNotificationHandler.h>
#include <rovan/control/vxRovanMachDefGUIController.h>
#include <rovan/engine/vxDemsaPlugin.h>
#include <rovan/machine/scripts/MachineScripts.h>
#include <rovan/verification/StockCutting.h>

#include <misc/core/Attempts.h>

// The members are built in the order of the header, whatever the order of this list. Each room
// gets references to ones built earlier, so moving a member in the header can hand out a room that
// doesn't exist yet.
vxRovanShell::vxRovanShell(vxRovanFacadeLink& facadeLink,
                           const vxRovanCollisionDetectionParameters& collisionParameters, bool detectsProximity,
                           const vxRovanProximityDetectionParameters& toolPartsSafetyDistances,
                           const misc::vxstring& resourceFileName, const shell::Core::Engine& engine)
    : m_core(*this, facadeLink, engine),
      m_view(m_core),
      m_motion(m_core),
      m_toolPoint(m_core, *this),
      m_collisions(m_core, m_view, collisionParameters, detectsProximity, toolPartsSafetyDistances),
      m_material(m_core, m_view, m_motion, m_collisions),
      m_metrics(m_core, m_view),
      m_navigation(m_core, GetRooms()),
      m_running(m_core, GetRooms(), m_navigation),
      m_machineLoading({m_core.machine, m_core.processor, m_core.dispatcher, this}),
      m_programmeLoading(m_core, GetRooms(), m_navigation, m_running, m_machineLoading),
      m_editedMachine(m_core, GetRooms(), m_machineLoading, m_programmeLoading)
{
    m_core.settings.resourceFileName = resourceFileName;
    m_core.engine->SetToolComponentCollisionDetection(m_collisions.TellsOfComponents());
    m_view.AddInformationProvider(m_timeDisplay);
    m_view.AddInformationProvider(m_progressDisplay); // the last one is at the top
    m_core.dispatcher.SetControllerHandler(
        misc::MakeAutoPointer<vxRovanSimulationControllerNotificationHandler>(*this));
}

vxRovanShell::~vxRovanShell()
{
    // Takes back the pointer that AttachGUI gave, so that no tick goes to a simulation that is
    // being destroyed.
    if (m_guiController != nullptr)
        m_guiController->SetSimulation(nullptr);
    // The processor holds this object as a plugin since AttachGUI. It has to let go before the
    // members that the plugin calls use are gone.
    m_core.processor.RemoveAllPlugins();
    // Cleared before its owner lets go, so that whatever asks for the verification during the
    // reset finds null. Left to the members' own destruction, m_verification would go after the
    // rooms, as it is declared before them.
    m_core.verification = nullptr;
    m_verification.reset(); // gives the stocks their shapes back, which takes the other rooms
}

// Also runs inside the constructor, for m_navigation and those after it. It may therefore name
// only rooms that are declared before m_navigation.
shell::Navigation::Rooms vxRovanShell::GetRooms() noexcept
{
    return {m_view, m_motion, m_toolPoint, m_collisions, m_material, m_metrics};
}

void vxRovanShell::AttachGUI(rovanGuiController::vxRovanMachDefGUIController* guiController,
                             vxRovanGraphRepresentation* graphRepresentation,
                             std::unique_ptr<rovan::StockCutting> verification)
{
    m_view.SetGraphRepresentation(graphRepresentation);
    m_guiController = guiController;
    if (guiController != nullptr)
    {
        guiController->SetSimulation(this);
        m_metrics.SetWindow(guiController->GetControlWindowHandle());
    }
    // The simulation owns the verification here; m_core.verification is the plain pointer through
    // which the rooms reach it, null when there is none.
    m_verification = std::move(verification);
    m_core.verification = m_verification.get();
    // Comes last, so that the processor's calls find the picture and the verification in place.
    m_core.processor.AddPlugin(misc::Borrow<rovan::vxMachineKinematicsProcessorPlugin>(this));
}

void vxRovanShell::NotifyShutdown()
{
    misc::Attempts attempts; // a script that fails keeps nobody from hearing of it
    // The copy of the shared pointer keeps the scripts alive during OnClose, even if
    // m_core.scripts is reset meanwhile.
    if (const auto scripts = m_core.scripts)
        attempts.Try([&] { scripts->OnClose(m_motion.GetAxisValues()); });
    attempts.Try([this] { m_core.dispatcher.NotifyShutdown(); });
    attempts.Finish();
}

void vxRovanShell::OnBeforeApply()
{
    if (m_core.GetCurrentMove() != nullptr)
        m_material.equipment.ShowSpindles();
    if (m_core.verification != nullptr)
        m_core.verification->OnBeforeApply();
}

void vxRovanShell::OnAfterApply()
{
    // The order counts: the check comes after the turning parts are updated and before they are
    // settled.
    m_material.meshes.UpdateTurningParts();
    m_collisions.RecheckCollisions();
    m_material.meshes.SettleTurningParts();
}

void vxRovanShell::OnAxisLimitViolation(rovan::vxAxisLimitViolation kind, const misc::vxstring& axis, double /*value*/)
{
    m_core.TellOfLimit(axis, kind);
}

void vxRovanShell::OnObjectAdded(Object* object, Object* parent)
{
    m_view.AddObjectGraphics(*object);
    m_collisions.OnObjectAdded(*object, parent);
}

void vxRovanShell::OnObjectRemoved(Object* object)
{
    m_view.RemoveObjectGraphics(*object);
    m_collisions.OnObjectRemoved(*object);
}
