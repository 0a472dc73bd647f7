/*
 * Passes the host's wishes about what is shown, followed and marked on to the view of the current
 * simulation. Each call fetches the simulation anew through GetSimulation and then works on
 * shell.GetView(), so nothing is stored here. The Enable methods for object groups turn their
 * flags into one state in EnableGroup, which SetObjectGroupVisualState hands on; the questions
 * compare that same state in HasState. Changes of tool and work area focus must first get past
 * Require.
 */
#include <rovan/host/vxIRovanViewService.h>

#include <rovan/errors/vxRovanException.h>
#include <rovan/host/HostedSimulation.h>
#include <rovan/host/notavailable.h>
#include <rovan/verification/StockCutting.h>

#include <mmedia/arena/pictures.h>

#include <misc/messages/codes.h>

using Group = ObjectGroupType;
using State = ObjectGroupVisualState;
using statemachines::StateOperation;

// Leaves the simulation alone: m_simulation only points at the share that the facade holds.
vxIRovanViewService::~vxIRovanViewService() = default;

// Looks through the pointer at each call, so this service and its copies notice when the facade's
// share is replaced or emptied. That share must therefore outlive them all.
std::shared_ptr<HostedSimulation> vxIRovanViewService::GetSimulation() const
{
    if (*m_simulation == nullptr)
        throw exceptions::vxRovanException(codes::CoreNotInitialized, u"Rovan core is not initialized!");
    return *m_simulation;
}

vxRovanGraphRepresentation* vxIRovanViewService::GetGraphRepresentation() const
{
    // The share taken here ends with the statement, so the pointer that is returned keeps nothing
    // alive.
    return GetSimulation()->shell.GetView().GetGraphRepresentation();
}

// The facade isn't used: the simulation comes from m_simulation, as everywhere else.
void vxIRovanViewService::Create(vxRovanFacade* /*facade*/, const Window& window)
{
    GetSimulation()->OpenPicture(window);
}

void vxIRovanViewService::Create(RenderingContext context)
{
    // Comes before the simulation is looked up, so a null context is reported as such even when
    // there is no simulation.
    if (context == nullptr)
        misc::ThrowNullAccess();
    // The context itself isn't handed on, only tested for null. That is why it has to be the
    // current one when this is called.
    GetSimulation()->UseHostContext();
}

// What is shown

void vxIRovanViewService::SetObjectGroupVisualState(Group group, State state)
{
    const auto simulation = GetSimulation();
    simulation->shell.GetView().SetObjectGroupVisualState(group, state);
    // Only toolpaths need this further step. It comes after the view has been told, so that it
    // finds the new state.
    if (group == Group::Toolpath)
        simulation->FollowToolpaths();
}

State vxIRovanViewService::GetObjectGroupVisualState(Group group) const
{
    return GetSimulation()->shell.GetView().GetObjectGroupVisualState(group);
}

void vxIRovanViewService::EnableGroup(Group group, bool isShown, bool isTransparent, bool isOpaque)
{
    // Hidden wins over the other two flags: false, true, true gives Hidden. When shown, true, true
    // gives TransparentOpaque, true, false gives Transparent, false, true gives Opaque and false,
    // false gives Visible.
    SetObjectGroupVisualState(group,
                              !isShown        ? State::Hidden
                              : isTransparent ? (isOpaque ? State::TransparentOpaque : State::Transparent)
                              : isOpaque      ? State::Opaque
                                              : State::Visible);
}

// Has no flag for opaque, so the outcome is Hidden, Transparent or Visible.
void vxIRovanViewService::EnableGeometries(bool isShown, bool isTransparent)
{
    EnableGroup(Group::Geometries, isShown, isTransparent, false);
}

void vxIRovanViewService::EnableFixture(bool isShown, bool isTransparent)
{
    EnableGroup(Group::Fixture, isShown, isTransparent, false);
}

void vxIRovanViewService::EnableTools(bool isShown, bool isTransparent, bool isOpaque)
{
    EnableGroup(Group::Tools, isShown, isTransparent, isOpaque);
}

void vxIRovanViewService::EnableWorkpiece(bool isShown, bool isTransparent, bool isOpaque)
{
    EnableGroup(Group::Workpiece, isShown, isTransparent, isOpaque);
}

void vxIRovanViewService::EnableStock(bool isShown, bool isTransparent, bool isOpaque)
{
    EnableGroup(Group::Stock, isShown, isTransparent, isOpaque);
}

void vxIRovanViewService::EnableInitialStock(bool isShown, bool isTransparent, bool isOpaque)
{
    EnableGroup(Group::InitialStock, isShown, isTransparent, isOpaque);
}

void vxIRovanViewService::EnableMachineHousing(bool isShown, bool isTransparent, bool isOpaque)
{
    EnableGroup(Group::MachineHousing, isShown, isTransparent, isOpaque);
}

// Compares the whole state, not a part of it. With TransparentOpaque, the questions for
// Transparent and for Opaque are thus both answered with no, while those for being enabled say
// yes.
bool vxIRovanViewService::HasState(Group group, State state) const
{
    return GetObjectGroupVisualState(group) == state;
}

// Whatever isn't Hidden counts as enabled, whether it is drawn plain, transparent or opaque.
bool vxIRovanViewService::IsGeometriesEnabled() const
{
    return !HasState(Group::Geometries, State::Hidden);
}

bool vxIRovanViewService::IsToolsEnabled() const
{
    return !HasState(Group::Tools, State::Hidden);
}

bool vxIRovanViewService::IsWorkpieceEnabled() const
{
    return !HasState(Group::Workpiece, State::Hidden);
}

bool vxIRovanViewService::IsStockEnabled() const
{
    return !HasState(Group::Stock, State::Hidden);
}

bool vxIRovanViewService::IsInitialStockEnabled() const
{
    return !HasState(Group::InitialStock, State::Hidden);
}

bool vxIRovanViewService::IsMachineHousingEnabled() const
{
    return !HasState(Group::MachineHousing, State::Hidden);
}

bool vxIRovanViewService::IsToolpathEnabled() const
{
    return !HasState(Group::Toolpath, State::Hidden);
}

// True for State::Transparent alone. A no may also mean that the group is hidden.
bool vxIRovanViewService::IsGeometriesTransparent() const
{
    return HasState(Group::Geometries, State::Transparent);
}

bool vxIRovanViewService::IsToolsTransparent() const
{
    return HasState(Group::Tools, State::Transparent);
}

bool vxIRovanViewService::IsWorkpieceTransparent() const
{
    return HasState(Group::Workpiece, State::Transparent);
}

bool vxIRovanViewService::IsStockTransparent() const
{
    return HasState(Group::Stock, State::Transparent);
}

bool vxIRovanViewService::IsInitialStockTransparent() const
{
    return HasState(Group::InitialStock, State::Transparent);
}

bool vxIRovanViewService::IsMachineHousingTransparent() const
{
    return HasState(Group::MachineHousing, State::Transparent);
}

// True for State::Opaque alone: a group that is merely Visible, as after EnableTools(true, false,
// false), isn't opaque in this sense.
bool vxIRovanViewService::IsToolsOpaque() const
{
    return HasState(Group::Tools, State::Opaque);
}

bool vxIRovanViewService::IsWorkpieceOpaque() const
{
    return HasState(Group::Workpiece, State::Opaque);
}

bool vxIRovanViewService::IsStockOpaque() const
{
    return HasState(Group::Stock, State::Opaque);
}

bool vxIRovanViewService::IsInitialStockOpaque() const
{
    return HasState(Group::InitialStock, State::Opaque);
}

bool vxIRovanViewService::IsMachineHousingOpaque() const
{
    return HasState(Group::MachineHousing, State::Opaque);
}

// What the view follows

void vxIRovanViewService::EnableToolFocus(bool isEnabled)
{
    const auto simulation = GetSimulation();
    // Has to come before the change: if it throws, the focus is still as it was.
    simulation->Require(StateOperation::ManipulateVisibility);
    simulation->shell.GetView().EnableToolFocus(isEnabled);
}

void vxIRovanViewService::EnableWorkAreaFocus(bool isEnabled)
{
    const auto simulation = GetSimulation();
    simulation->Require(StateOperation::ManipulateVisibility);
    simulation->shell.GetView().EnableWorkAreaFocus(isEnabled);
}

// The argument doesn't count: false ends the other two focuses just as true does.
void vxIRovanViewService::EnableMachineFocus(bool /*isEnabled*/)
{
    // Asks first, so that Require is reached only when there is a focus to end. If it throws here,
    // the tool focus isn't touched any more.
    if (IsWorkAreaFocusEnabled())
        EnableWorkAreaFocus(false);
    if (IsToolFocusEnabled())
        EnableToolFocus(false);
}

bool vxIRovanViewService::IsToolFocusEnabled() const
{
    return GetSimulation()->shell.GetView().IsToolFocusEnabled();
}

bool vxIRovanViewService::IsWorkAreaFocusEnabled() const
{
    return GetSimulation()->shell.GetView().IsWorkAreaFocusEnabled();
}

// Goes to the view without Require, as the marks below do.
void vxIRovanViewService::ReapplyFocus(bool resets)
{
    GetSimulation()->shell.GetView().ReapplyFocus(resets);
}

// Marks

void vxIRovanViewService::ShowMachineCenterPoint(bool isShown)
{
    GetSimulation()->shell.GetView().ShowMachineCenterPoint(isShown);
}

bool vxIRovanViewService::IsShowMachineCenterPoint() const
{
    return GetSimulation()->shell.GetView().IsShowMachineCenterPoint();
}

void vxIRovanViewService::ShowWorkCoordinatePoint(bool isShown)
{
    GetSimulation()->shell.GetView().ShowWorkCoordinatePoint(isShown);
}

bool vxIRovanViewService::IsShowWorkCoordinatePoint() const
{
    return GetSimulation()->shell.GetView().IsShowWorkCoordinatePoint();
}
