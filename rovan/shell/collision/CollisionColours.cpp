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

void CollisionColours::Highlight(const vxstring& name, const vxstring& component, std::uint32_t level, bool byParts)
{
    rovan::mkdGeometry* const object = FindGeometry(name);
    if (object == nullptr)
        return;
    if (auto* const tool = dynamic_cast<rovan::mkdHeldTool*>(object))
    {
        const std::set<Part> parts =
            byParts ? std::set{FindPart(component)}
                    : std::set(ToolPartDisplays::AllParts.begin(), ToolPartDisplays::AllParts.end());
        for (const Part part : parts)
            tool->GetPart(part).Set(Colour(tool->GetPart(part).Get(), GetToolColour(level)));
        m_colouredParts[name].insert(parts.begin(), parts.end());
    }
    else
    {
        const vxColor colour = level == TailstockLevel ? vxColor(1, 0.7F, 0) : vxColor(1, 0, 0);
        if (const mmedia::vxAppearance coloured = Colour(object->GetAppearance(), colour);
            coloured != object->GetAppearance())
        {
            object->SetAppearance(object->GetAppearance()); // to which it returns, should it never have had one
            object->SetAppearance(coloured);
        }
    }
    m_view.UpdateObjectColours(*object);
}

void CollisionColours::RestoreTools()
{
    for (const auto& [name, parts] : std::exchange(m_colouredParts, {}))
        if (rovan::mkdHeldTool* const tool = FindTool(name))
        {
            for (const Part part : parts)
                tool->GetPart(part).RestoreColors();
            m_view.UpdateObjectColours(*tool);
        }
}

void CollisionColours::RestoreObject(const vxstring& name)
{
    rovan::mkdGeometry* const object = FindGeometry(name);
    if (object == nullptr)
        return;
    if (auto* const tool = dynamic_cast<rovan::mkdHeldTool*>(object))
        for (const Part part : ToolPartDisplays::AllParts)
            tool->GetPart(part).RestoreColors();
    else
        object->RestoreInitialColors();
    m_view.UpdateObjectColours(*object);
}

} // namespace shell
