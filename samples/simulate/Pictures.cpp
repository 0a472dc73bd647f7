/*
 * Prepares the view of a simulation for a certain kind of picture, and saves it. SavePicture sets
 * the size, lets one of the other functions choose camera and visible objects, and then writes the
 * file. What these functions switch stays switched afterwards, so each sets what it depends on.
 * The coloured toolpath is independent of them and can be added to a picture.
 */
#include "Pictures.h"

#include "ToolpathLegend.h"

#include <rovan/machine/editing/vxRovanMDef.h>
#include <rovan/toolpath/vxToolpathBaseManager.h>

#include <algorithm>
#include <cstdio>
#include <stdexcept>
#include <utility>

namespace
{

using ToolpathColours = tpgraphic::vxToolpathColorScheme;
// The first of each pair is the word the user gives. The message for an unknown word lists them in
// this order.
constexpr std::pair<std::string_view, ToolpathColours::ToolpathDrawModes> Colourings[] = {
    {"feed", ToolpathColours::Feed},
    {"height", ToolpathColours::Height},
    {"collisions", ToolpathColours::ObjectInterference},
    {"sequence", ToolpathColours::Toolpathsequence},
    {"operation", ToolpathColours::Operationnumber},
    {"tool", ToolpathColours::Toolnumber},
};

/// Makes the camera see this many times as much as the other one.
void Widen(vxRovanView& camera, const vxRovanView& other, float factor)
{
    // All four edges grow by the same factor, so the proportions stay: -100 to 100 becomes -250 to
    // 250 with 2.5.
    camera.SetOrthoLeft(factor * other.GetOrthoLeft());
    camera.SetOrthoRight(factor * other.GetOrthoRight());
    camera.SetOrthoBottom(factor * other.GetOrthoBottom());
    camera.SetOrthoTop(factor * other.GetOrthoTop());
}

} // namespace

// Takes the origin of the first tool's object in the machine, then carries it over into the
// coordinates in which the view shows the machine. Without that second step the camera would aim
// beside the tool wherever the two differ.
vxRovanFacade::Point FindToolTip(vxRovanFacade& simulation)
{
    const auto operation = simulation.GetCurrentOperation();
    if (operation->GetToolsCount() == 0)
        return simulation.GetToolTip(); // which says so
    const auto machine = simulation.GetMDef()->GetCoreMachDef(true);
    const misc::vxstring tool = operation->GetToolsBegin()->GetName();
    vxRovanFacade::Point tip = machine->GetKinematicObject(tool)->GetTransform().GetTranslation();
    tip.Transform(machine->GetViewTransform());
    return tip;
}

void ShowCollision(vxRovanFacade& simulation)
{
    vxIRovanViewService& view = simulation.GetViewService();
    // The focus on the tool is needed just to learn how much such a view takes in. That view has
    // to be fetched before the focus changes.
    view.EnableToolFocus(true);
    const vxRovanView tool = view.GetCurrentView();
    view.EnableMachineFocus(true); // a view that follows the tool turns with it
    vxRovanView camera = view.GetCurrentView().CreateIso();
    const vxRovanView::Point tip = FindToolTip(simulation);
    // Eye and centre move by the same distance, which keeps the direction of view. With the eye at
    // (100, 100, 100), the centre at 0 and the tip at (10, 0, -50), the eye goes to (110, 100,
    // 50). The old centre is used here, so it may be replaced only afterwards.
    camera.SetViewPoint(tip + (camera.GetViewPoint() - camera.GetSceneCenter()));
    camera.SetSceneCenter(tip);
    Widen(camera, tool, 2.5F); // for the part
    view.SetCurrentView(camera);

    view.EnableGeometries(true, true);
    view.EnableWorkpiece(false, false, false);
    view.EnableStock(true, true, false);
    view.EnableFixture(true, true);
    view.EnableMachineHousing(false, false, false);
    simulation.ShowSimulationModeDisplay(false);
}

void ShowWork(vxRovanFacade& simulation)
{
    vxIRovanViewService& view = simulation.GetViewService();
    view.EnableWorkAreaFocus(true);
    vxRovanView camera = view.GetCurrentView();
    // The camera can stand for both views, as each line of Widen reads no edge but the one it
    // sets.
    Widen(camera, camera, 1.4F);   // for the ways of the work
    view.EnableMachineFocus(true); // a view that follows it turns with it
    // Set after the change of focus, so that the camera prepared above is the one that counts.
    view.SetCurrentView(camera);
    view.EnableStock(true, true, true);
    view.EnableGeometries(true, true);
    view.EnableWorkpiece(false, false, false);
    view.EnableFixture(true, false);
    view.EnableMachineHousing(false, false, false);
    simulation.ShowSimulationModeDisplay(true);
}

void ShowPart(vxRovanFacade& simulation)
{
    vxIRovanViewService& view = simulation.GetViewService();
    view.EnableGeometries(false, false);
    view.EnableTools(false, false, false);
    view.EnableWorkpiece(false, false, false); // the finished part, which the stock should have become
    view.EnableFixture(true, false);
    view.SetDisplayWorkpieceSpindleDirection(false);
    // Comes last, when the things that shouldn't count are already hidden.
    view.FitToScreen();
}

void ShowToolpath(vxRovanFacade& simulation, std::string_view colouring)
{
    const auto chosen = std::ranges::find(Colourings, colouring, [](const auto& one) { return one.first; });
    if (chosen == std::end(Colourings))
    {
        std::string problem = "a toolpath has no colours for " + std::string(colouring) + ", but for";
        for (const auto& [name, mode] : Colourings)
            problem += " " + std::string(name);
        throw std::invalid_argument(problem);
    }
    // The mode is chosen before the path is shown, and the legend is asked for the same mode, so
    // that words and colours agree.
    simulation.GetToolpathManager()->GetIniParams().SetDrawMode(chosen->second);
    simulation.EnableToolpath(true);
    for (const auto& [color, meaning] : GetLegend(simulation, chosen->second))
        std::printf("toolpath: red %.0f%%, green %.0f%%, blue %.0f%%: %s\n",
                    100 * color.GetRed(),
                    100 * color.GetGreen(),
                    100 * color.GetBlue(),
                    meaning.c_str());
}

void SavePicture(vxRovanFacade& simulation, const char* file, void (*show)(vxRovanFacade&))
{
    vxIRovanViewService& view = simulation.GetViewService();
    // The size comes first, because fitting to the screen depends on it. The file gets the same
    // size.
    view.SetSceneSize(Width, Height);
    show(simulation);
    view.SaveScreen(file, Width, Height, u"image/png");
}
