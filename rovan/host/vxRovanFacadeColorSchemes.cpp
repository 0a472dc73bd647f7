/*
 * Reads and replaces the toolpath colour schemes that the simulation holds, and tells handlers
 * after each change. The setters store first and notify last, so a handler that asks back meets
 * the new state. They hold their own share of the simulation meanwhile, as a handler may destroy
 * the facade.
 */
#include <rovan/host/HostedSimulation.h>
#include <rovan/host/vxRovanFacade.h>

#include <vector>

using tpgraphic::vxToolpathColorScheme;

misc::vxAutoPointer<vxToolpathColorScheme>
vxRovanFacade::GetToolpathColorScheme(vxToolpathColorScheme::ToolpathDrawModes mode)
{
    return GetSimulation()->colorSchemes.Get(mode);
}

void vxRovanFacade::SetToolColorScheme(const vxToolpathColorScheme& scheme)
{
    const auto simulation = GetSimulation();
    simulation->colorSchemes.Set(scheme);
    simulation->shell.GetNotificationDispatcher().NotifyToolColorSchemeChanged();
}

void vxRovanFacade::SetToolColorScheme(misc::vxAutoPointer<vxToolpathColorScheme> scheme)
{
    SetToolColorScheme(*scheme);
}

void vxRovanFacade::SetOperationColorScheme(const vxToolpathColorScheme& scheme)
{
    const auto simulation = GetSimulation();
    // The same Set as for tool colours; only the notification differs, so calling the wrong setter
    // misinforms the handlers.
    simulation->colorSchemes.Set(scheme);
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
    // Numbers keep the programme's order, and repeated ones stay: operations 5, 7, 5 give 5, 7, 5.
    for (const auto& operation : simulation->shell.GetProgramme()->GetOperations())
        numbers.push_back(operation->number);
    // Without operations the schemes stay as they are and nobody is notified.
    if (numbers.empty())
        return;
    simulation->colorSchemes.FitToOperations(numbers);
    simulation->shell.GetNotificationDispatcher().NotifyOperationColorSchemeChanged();
}
