/*
 * Carries visibility and transparency from records to the simulation, which keeps one state for
 * each object, and to the displays of tool parts, which have their own. Each command first looks
 * for an object that can be shown and does nothing without one. A record of a tool part then goes
 * to ShowPart, which keeps the look of the other parts, and any other to ShowWhole, which makes
 * all parts alike. ApplyVisible and ApplyTransparency sum up the housing again after a whole
 * object has changed. GetHousingLook only reads.
 */
#include <rovan/machine/editing/visibility.h>

#include <rovan/machine/editing/nodecolors.h>
#include <rovan/machine/editing/nodekinds.h>
#include <rovan/machine/editing/nodeobjects.h>
#include <rovan/machine/editing/readnode.h>
#include <rovan/machine/model/mkdHeldTool.h>
#include <rovan/machine/query/names.h>

#include <algorithm>

namespace rovan
{
namespace
{

using Node = vxRovanMDefNode;
using State = EditedSimulation::VisibilityState;
using Object = vxRovanMachDef::Object;

/// Null for what can't be shown or hidden.
Object FindShownObject(const EditedSimulation& simulation, const Node& node)
{
    const EditedSimulation::Definition machine = simulation.GetEditedMachine();
    const Object object = machine->GetKinematicObject(node.Name, machine->FindOwnerName(node.Name));
    // A record with an owner means the object in its magazine. That isn't in the picture, even
    // when the same object is mounted in the machine.
    const bool isShown = node.OwnerName.empty() && IsInMainTree(*machine, *object) &&
                         dynamic_cast<const mkdGeometry*>(object.Get()) != nullptr;
    return isShown ? object : Object();
}

mmedia::vxAppearance WithTransparency(mmedia::vxAppearance appearance, float transparency)
{
    appearance.SetTransparency(transparency);
    return appearance;
}

/// Parts of tools may have been shown otherwise than the whole.
void ShowWhole(EditedSimulation& simulation, const Object& object, State state)
{
    if (auto* const tool = dynamic_cast<mkdHeldTool*>(object.Get()))
        for (const ToolPartDisplays::Part part : ToolPartDisplays::AllParts)
        {
            ToolPartDisplays::Display& display = tool->GetPart(part);
            // A part that was hidden on its own comes back with the whole.
            display.isVisible = state != Node::Hidden;
            // Own transparencies go back to the defined ones, so that from here on the state of
            // the whole object decides how they look.
            display.Set(WithTransparency(display.Get(), display.GetInitial().GetTransparency()));
        }
    simulation.SetVisibilityState(object, state);
}

/// The other parts stay as they are seen now. The tool is hidden with its last part.
void ShowPart(EditedSimulation& simulation, const Object& object, ToolPartDisplays::Part shownPart, State state,
              float transparency)
{
    auto& tool = dynamic_cast<mkdHeldTool&>(*object);
    // The state has to be taken before the loop and before it is set anew, because what is seen of
    // each part follows from it.
    const State before = simulation.GetVisibilityState(object);
    bool isAnyVisible = false;
    for (const ToolPartDisplays::Part part : ToolPartDisplays::AllParts)
    {
        ToolPartDisplays::Display& display = tool.GetPart(part);
        // What the old state made of a part is written down as its own value. An opaque part of a
        // tool shown as Transparent is seen at 0.5; with 0.5 stored, it still looks so once the
        // state is Undefined.
        const float seen = GetShownTransparency(display.Get(), display.GetInitial(), before);
        display.Set(WithTransparency(display.Get(), part == shownPart ? transparency : seen));
        if (part == shownPart)
            display.isVisible = state != Node::Hidden;
        isAnyVisible |= display.isVisible;
    }
    // A state that changes for one part no longer holds for the whole tool, so it becomes
    // Undefined, under which each part is seen with its own transparency.
    simulation.SetVisibilityState(object, !isAnyVisible ? Node::Hidden : state == before ? state : Node::Undefined);
    simulation.UpdateObjectColours(object);
}

void RecordHousing(EditedSimulation& simulation)
{
    const HousingLook look = GetHousingLook(simulation);
    // The order matters: with nothing visible the other two flags are true as well, so Hidden must
    // be tested first.
    simulation.RecordHousingState(!look.isPartiallyVisible       ? Node::Hidden
                                  : look.isCompletelyTransparent ? Node::Transparent
                                  : look.isCompletelyOpaque      ? Node::Opaque
                                                                 : Node::Undefined);
}

} // namespace

void ApplyVisible(EditedSimulation& simulation, const Node& node)
{
    const Object object = FindShownObject(simulation, node);
    if (!object || (object->GetType() == mkdObjectType::StockGeometry && !simulation.IsVerifierEnabled()))
        return;
    // Undefined and not Opaque, so that what is shown again has its own transparency.
    const State state = node.Visible ? Node::Undefined : Node::Hidden;
    if (const auto part = GetToolPart(node.Type))
    {
        // This throws when the name belongs to something other than a tool, before anything has
        // changed.
        const auto& tool =
            dynamic_cast<const mkdHeldTool&>(*FindObjectOfType(*simulation.GetEditedMachine(), node).object);
        // A part that is shown gets the transparency it was defined with, a hidden one 1, which is
        // fully transparent.
        ShowPart(
            simulation, object, *part, state, node.Visible ? tool.GetPart(*part).GetInitial().GetTransparency() : 1);
        return;
    }
    ShowWhole(simulation, object, state);
    RecordHousing(simulation);
}

void ApplyTransparency(EditedSimulation& simulation, const Node& node)
{
    constexpr float Invisible = 100;
    if (node.Type == Node::CollisionCheck)
        return;
    const Object object = FindShownObject(simulation, node);
    if (!object)
        return;
    const bool isTool = object->GetType() == mkdObjectType::HeldTool;
    // A tool at 100 percent is hidden, at 30 it is Transparent and at 0 Opaque. Other objects at
    // 100 are only Transparent.
    const State state = isTool && node.Transparency == Invisible ? Node::Hidden
                        : node.Transparency > 0                  ? Node::Transparent
                                                                 : Node::Opaque;
    if (const auto part = GetToolPart(node.Type))
        return ShowPart(simulation, object, *part, state, FromPercent(node.Transparency));
    // For a whole object the percentage only chooses the state. 30 percent doesn't show it at 0.3
    // but at 0.5 or more, see GetShownTransparency.
    ShowWhole(simulation, object, state);
    RecordHousing(simulation);
}

void ResetTransparency(EditedSimulation& simulation, const Node& node)
{
    constexpr float Invisible = 100;
    if (node.Type == Node::CollisionCheck)
        return;
    const Object object = FindShownObject(simulation, node);
    if (!object || (node.InitialTransparency == Invisible && simulation.GetVisibilityState(object) == Node::Hidden))
        return;
    if (object->GetType() != mkdObjectType::HeldTool) // whose parts have their own
    {
        auto& part = dynamic_cast<mkdGeometry&>(*object);
        // The value comes from the record and not from the object's initial appearance.
        part.SetAppearance(WithTransparency(part.GetAppearance(), FromPercent(node.InitialTransparency)));
    }
    // With Undefined, the transparency just set is the one that is seen.
    ShowWhole(simulation, object, Node::Undefined);
    simulation.UpdateObjectColours(object);
}

HousingLook GetHousingLook(const EditedSimulation& simulation)
{
    constexpr float Tolerance = 1e-8F; ///< of a share; 1e-6 percent
    HousingLook look;
    const EditedSimulation::Definition machine = simulation.GetEditedMachine();
    if (!machine)
        return look;
    for (const misc::vxstring& name : vxRovanMachDefHelper::GetHousingNames(machine->GetNameMap()))
    {
        const Object object = machine->GetKinematicObject(name);
        const auto* const geometry = dynamic_cast<const mkdGeometry*>(object.Get());
        // A housing name whose object isn't geometry counts as hidden. The skip below therefore
        // also keeps the null pointer from being used.
        const State state = geometry != nullptr ? simulation.GetVisibilityState(object) : Node::Hidden;
        if (state == Node::Hidden)
            continue;
        look.isPartiallyVisible = true;
        const bool isTransparent =
            GetShownTransparency(geometry->GetAppearance(), geometry->GetInitialAppearance(), state) > Tolerance;
        look.isCompletelyTransparent &= isTransparent;
        // A part without transparency whose state is Undefined counts as neither, so one such part
        // makes both flags false.
        look.isCompletelyOpaque &= !isTransparent && state == Node::Opaque;
    }
    return look;
}

} // namespace rovan
