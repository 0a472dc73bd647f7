/*
 * Works out the new looks of a held tool first and hands back a function that merely stores them,
 * so that a bad value is raised while the tool is still as it was. A record of a single part leads
 * to one change, a record of a whole tool to one for each of its four parts and one for the tool
 * itself. Only what differs between the wanted and the current record is altered.
 */
#include <rovan/machine/editing/applytool.h>

#include <rovan/machine/editing/nodecolors.h>
#include <rovan/machine/editing/nodekinds.h>
#include <rovan/machine/editing/nodevalues.h>

namespace rovan
{
namespace
{

using Node = vxRovanMDefNode;
using Part = ToolPartDisplays::Part;
using ColorField = std::uint32_t Node::*;

/// In the records of whole tools.
constexpr std::pair<Part, ColorField> PartColors[] = {{Part::Cutting, &Node::CuttingColor},
                                                      {Part::NonCutting, &Node::NonCuttingColor},
                                                      {Part::Arbor, &Node::ArborColor},
                                                      {Part::Holder, &Node::HolderColor}};

// Works on its own copy, so the tool keeps its look if ApplySurfaceChanges throws.
mmedia::vxAppearance Change(mmedia::vxAppearance appearance, ColorField color, const Node& node, const Node& current)
{
    if (node.*color != current.*color)
        appearance.SetColor(GetColor(node.*color));
    ApplySurfaceChanges(appearance, node, current);
    return appearance;
}

} // namespace

std::function<void()> PrepareToolChange(mkdHeldTool& tool, const Node& node, const Node& current)
{
    const auto changePart = [&](Part part, ColorField color)
    {
        // The looks are stored in the function, but the display is only referred to: the tool has
        // to outlive what is returned.
        return [&display = tool.GetPart(part),
                look = Change(tool.GetPart(part).GetInitial(), color, node, current),
                own = Change(tool.GetPart(part).GetOwn(), color, node, current),
                isVisible = node.Visible != current.Visible ? node.Visible : tool.GetPart(part).isVisible]
        {
            display.Set(look);
            display.SetInitial(look);
            if (display.own) // a job shows it otherwise
                display.own = own;
            display.isVisible = isVisible;
        };
    };
    // In the record of a part its colour is in Color, not in the field that a whole tool's record
    // has for that part.
    if (const auto part = GetToolPart(node.Type))
        return changePart(*part, &Node::Color);

    std::vector<std::function<void()>> changes;
    for (const auto& [part, color] : PartColors)
        changes.emplace_back(changePart(part, color));
    changes.emplace_back(
        [&tool, look = Change(tool.GetAppearance(), &Node::Color, node, current)]
        {
            tool.SetAppearance(look);
            tool.SetInitialAppearance(look);
        });
    return [changes = std::move(changes)]
    {
        for (const auto& change : changes)
            change();
    };
}

} // namespace rovan
