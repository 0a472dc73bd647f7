/*
 * Controls whether toolpaths are worked out and shown, and how they are coloured. A static switch
 * decides whether EnableToolpath has the graphic made, while visibility is a state of the view's
 * toolpath group. Colour schemes are stored with the simulation's toolpaths first, and then the
 * dispatcher tells the listeners.
 */
#include <rovan/host/HostedSimulation.h>
#include <rovan/host/vxRovanFacade.h>
#include <rovan/toolpath/numbercolours.h>
#include <rovan/toolpath/settings/drawmodes.h>
#include <rovan/toolpath/vxRovanToolpathGraphicIf.h>

#include <vector>

using tpgraphic::vxToolpathColorScheme;

// Whether they are drawn

void vxRovanFacade::ActivateToolpathGraphic()
{
    // The flag is static and so counts for all simulations at once. Setting it makes or removes no
    // graphic; EnableToolpath looks at it the next time it is called.
    HostedSimulation::worksOutToolpaths = true;
}

void vxRovanFacade::DeactivateToolpathGraphic()
{
    HostedSimulation::worksOutToolpaths = false;
}

/// They are there before they are drawn, which may fail.
void vxRovanFacade::EnableToolpath(bool isEnabled)
{
    const auto simulation = GetSimulation();
    if (isEnabled && HostedSimulation::worksOutToolpaths)
        simulation->toolpaths->EnsureToolpathGraphic();
    if (isEnabled)
        UpdateToolPathColorScheme();
    // The group's state is set even when the flag kept the graphic from being made. Toolpaths can
    // then be enabled without being displayed, which is why IsToolpathDisplayed tests both.
    simulation->shell.GetView().SetObjectGroupVisualState(
        ObjectGroupType::Toolpath, isEnabled ? ObjectGroupVisualState::Visible : ObjectGroupVisualState::Hidden);
}

bool vxRovanFacade::IsToolpathEnabled() const
{
    return GetSimulation()->IsToolpathEnabled();
}

bool vxRovanFacade::IsToolpathDisplayed() const
{
    const auto simulation = GetSimulation();
    return simulation->IsToolpathEnabled() && simulation->toolpaths->IsToolpathGraphicAvailable();
}

bool vxRovanFacade::IsDynamicToolpathEnable() const
{
    return !m_toolpathManager.IsNull();
}

misc::vxAutoPointer<vxRovanToolpathGraphicIf> vxRovanFacade::GetToolpathGraphicInterface() const
{
    return misc::MakeAutoPointer<vxRovanToolpathGraphicIf>(GetSimulation()->toolpaths);
}

// How they are coloured

misc::vxAutoPointer<vxToolpathColorScheme>
vxRovanFacade::GetToolpathColorScheme(vxToolpathColorScheme::ToolpathDrawModes mode)
{
    const auto simulation = GetSimulation();
    // None and numbers that are no draw mode have no entry to look up, so the caller has to expect
    // null.
    if (mode == vxToolpathColorScheme::None || !tpgraphic::IsDrawMode(mode))
        return nullptr;
    return misc::MakeAutoPointer<vxToolpathColorScheme>(
        simulation->toolpaths->GetIniParams().GetColorSchemeTable().GetToolpathColorScheme(mode));
}

void vxRovanFacade::SetToolColorScheme(const vxToolpathColorScheme& scheme)
{
    const auto simulation = GetSimulation();
    // Stored before the notification, so that listeners who ask for the scheme find the new one.
    simulation->toolpaths->SetColorScheme(scheme);
    simulation->shell.GetNotificationDispatcher().NotifyToolColorSchemeChanged();
}

void vxRovanFacade::SetToolColorScheme(misc::vxAutoPointer<vxToolpathColorScheme> scheme)
{
    SetToolColorScheme(*scheme);
}

void vxRovanFacade::SetOperationColorScheme(const vxToolpathColorScheme& scheme)
{
    const auto simulation = GetSimulation();
    simulation->toolpaths->SetColorScheme(scheme);
    simulation->shell.GetNotificationDispatcher().NotifyOperationColorSchemeChanged();
}

void vxRovanFacade::SetOperationColorScheme(misc::vxAutoPointer<vxToolpathColorScheme> scheme)
{
    SetOperationColorScheme(*scheme);
}

void vxRovanFacade::UpdateToolPathColorScheme()
{
    const auto simulation = GetSimulation();
    std::vector<std::uint32_t> numbers;
    for (const auto& operation : simulation->shell.GetProgramme()->GetOperations())
        numbers.push_back(operation->number);
    // Without operations there is nothing to fit the colours to: the schemes stay as they are and
    // nobody is notified.
    if (numbers.empty())
        return;
    tpgraphic::FitToOperations(simulation->toolpaths->GetIniParams(), numbers);
    simulation->shell.GetNotificationDispatcher().NotifyOperationColorSchemeChanged();
}
