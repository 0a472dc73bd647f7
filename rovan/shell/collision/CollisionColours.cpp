/*
 * Paints objects of the machine in collision colours and remembers by name what was painted, so
 * that it can be renewed or taken back. Highlight only records the colour, in one map for tools
 * and another for all else, and leaves the painting to Renew. The restoring methods drop the
 * record before they give the old colours back. Objects are looked up by name each time and never
 * kept, so a name whose object is gone is passed over.
 */
#include <rovan/shell/collision/CollisionColours.h>

#include <rovan/errors/vxRovanMachDefSemanticException.h>

#include <engines/collision/vxCollisionCheckHelper.h>

#include <misc/messages/codes.h>

namespace shell
{

using misc::vxColor;
using misc::vxstring;
using rovan::ToolPartDisplays;

namespace
{

ToolPartDisplays::Part FindPart(const vxstring& component)
{
    // The ID may stand anywhere in the component's name, as it does where Contacts appends it in
    // brackets; the first match in this order decides.
    const std::pair<vxstring, ToolPartDisplays::Part> parts[] = {
        {vxCollisionCheckHelper::GetToolCuttingPartID(), ToolPartDisplays::Cutting},
        {vxCollisionCheckHelper::GetToolNonCuttingPartID(), ToolPartDisplays::NonCutting},
        {vxCollisionCheckHelper::GetToolArborPartID(), ToolPartDisplays::Arbor},
        {vxCollisionCheckHelper::GetToolHolderPartID(), ToolPartDisplays::Holder}};
    for (const auto& [id, part] : parts)
        if (component.find(id) != vxstring::npos)
            return part;
    throw rovan::vxRovanMachDefSemanticException(codes::UnknownToolComponent, component);
}

vxColor GetToolColour(std::uint32_t level)
{
    // Levels 1 to 3 pick their own entry; 0 and everything from 4 on, say 7, get the red at index
    // 0.
    constexpr vxColor Colours[] = {{1, 0, 0}, {1, 1, 0.5F}, {1, 0.5F, 0.25F}, {1, 0.22F, 0.22F}};
    return Colours[level < std::size(Colours) ? level : 0];
}

mmedia::vxAppearance Colour(mmedia::vxAppearance appearance, const vxColor& colour)
{
    appearance.SetColor(colour);
    appearance.SetSecondColor(colour);
    return appearance;
}

} // namespace

rovan::mkdGeometry* CollisionColours::FindGeometry(const vxstring& name) const
{
    const auto found = m_core.processor.GetObjectMap().find(name);
    return found != m_core.processor.GetObjectMap().end()
               ? dynamic_cast<rovan::mkdGeometry*>(found->second.position->GetValue().Get())
               : nullptr;
}

rovan::mkdHeldTool* CollisionColours::FindTool(const vxstring& name) const
{
    return dynamic_cast<rovan::mkdHeldTool*>(FindGeometry(name));
}

void CollisionColours::Paint(rovan::mkdHeldTool& tool, Part part, const vxColor& colour)
{
    // Starts from the part's present appearance, so whatever isn't a colour stays as it is.
    tool.GetPart(part).Set(Colour(tool.GetPart(part).Get(), colour));
}

void CollisionColours::Paint(rovan::mkdGeometry& object, const vxColor& colour)
{
    const mmedia::vxAppearance coloured = Colour(object.GetAppearance(), colour);
    if (coloured == object.GetAppearance())
        return;
    object.SetAppearance(object.GetAppearance()); // to which it returns, should it never have had one
    object.SetAppearance(coloured);
}

void CollisionColours::Highlight(const vxstring& name, const vxstring& component, std::uint32_t level, bool byParts)
{
    rovan::mkdGeometry* const object = FindGeometry(name);
    // Returning before anything is recorded keeps names without geometry out of both maps.
    if (object == nullptr)
        return;
    // For what is no tool, component and byParts don't matter, and the level only separates the
    // orange of a tail stock from red.
    if (dynamic_cast<const rovan::mkdHeldTool*>(object) == nullptr)
        m_objects[name] = level == TailstockLevel ? vxColor(1, 0.7F, 0) : vxColor(1, 0, 0);
    else if (byParts)
        m_tools[name][FindPart(component)] = GetToolColour(level);
    else
        for (const Part part : ToolPartDisplays::AllParts)
            m_tools[name][part] = GetToolColour(level);
    Renew(name);
}

void CollisionColours::Renew(const vxstring& name)
{
    rovan::mkdGeometry* const object = FindGeometry(name);
    // Both branches ask contains first, because operator[] would otherwise record a colour that
    // nobody has chosen.
    if (auto* const tool = dynamic_cast<rovan::mkdHeldTool*>(object); tool != nullptr && m_tools.contains(name))
        for (const auto& [part, colour] : m_tools[name])
            Paint(*tool, part, colour);
    else if (object != nullptr && m_objects.contains(name))
        Paint(*object, m_objects[name]);
    else
        return;
    m_view.UpdateObjectColours(*object);
}

void CollisionColours::RestoreTools()
{
    // The record is emptied before the loop, so Renew finds nothing to paint again for these
    // tools.
    for (const auto& [name, parts] : std::exchange(m_tools, {}))
        if (rovan::mkdHeldTool* const tool = FindTool(name))
        {
            for (const auto& [part, colour] : parts)
                tool->GetPart(part).RestoreColors();
            m_view.UpdateObjectColours(*tool);
        }
}

void CollisionColours::RestoreObject(const vxstring& name)
{
    // The name alone doesn't say which map holds it, so both are cleared, even if the object no
    // longer exists.
    m_tools.erase(name);
    m_objects.erase(name);
    rovan::mkdGeometry* const object = FindGeometry(name);
    if (object == nullptr)
        return;
    // Here all parts of a tool are restored, coloured or not, whereas RestoreTools touches only
    // the recorded ones.
    if (auto* const tool = dynamic_cast<rovan::mkdHeldTool*>(object))
        for (const Part part : ToolPartDisplays::AllParts)
            tool->GetPart(part).RestoreColors();
    else
        object->RestoreInitialColors();
    m_view.UpdateObjectColours(*object);
}

} // namespace shell
