/*
 * Finds the object that a record means, together with the tree that holds it, and can insist on
 * the kind that the record's type calls for.
 */
#include <rovan/machine/editing/nodeobjects.h>

#include <rovan/machine/editing/nodekinds.h>

#include <misc/messages/FillInserts.h>
#include <misc/messages/codes.h>

namespace rovan
{
namespace
{

misc::vxstring FindTreeName(const vxRovanMachDef& machine, const vxRovanMDefNode& node)
{
    // The record's own magazine goes first, since another tree may have an object of the same
    // name.
    if (machine.HasMagazineTree(node.OwnerName) && machine.ContainsObjectInTree(node.Name, node.OwnerName))
        return node.OwnerName;
    const misc::vxstring treeName = machine.FindOwnerName(node.Name);
    // If the search names no tree, the record's OwnerName stands and the lookup in FindObject
    // decides.
    return treeName.empty() ? node.OwnerName : treeName;
}

} // namespace

NodeObject FindObject(const vxRovanMachDef& machine, const vxRovanMDefNode& node)
{
    const misc::vxstring treeName = FindTreeName(machine, node);
    return {machine.GetKinematicObject(node.Name, treeName), treeName};
}

NodeObject FindObjectOfType(const vxRovanMachDef& machine, const vxRovanMDefNode& node)
{
    NodeObject found = FindObject(machine, node);
    // A record of a tool's part goes with the whole tool: one of type ToolHolder expects a
    // HeldTool.
    const mkdObjectType expected =
        GetToolPart(node.Type) ? mkdObjectType::HeldTool : GetObjectType(node.Type).value_or(mkdObjectType());
    if (found.object->GetType() == expected)
        return found;
    vxRovanMachDefSemanticException error(codes::UnexpectedObjectKind, node.Name);
    error.SetMessage(misc::FillInserts(error.GetMessage(), {node.Name}));
    throw error;
}

bool IsInMainTree(const vxRovanMachDef& machine, const mkdKinematicObject& object)
{
    const auto entry = machine.GetNameMap().find(object.GetName());
    // An equal name isn't enough, as another object may have taken it.
    return entry != machine.GetNameMap().end() && entry->second.position->GetValue().Get() == &object;
}

} // namespace rovan
