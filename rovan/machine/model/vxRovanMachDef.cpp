/*
 * Does what concerns a machine's object trees and its other sections together. Imports walk
 * another tree and hand each object on with its carrier. Collision names are checked against the
 * main tree before a group is stored. Searches for stocks start at the node of a named object and
 * look among the children of its parent.
 */
#include <rovan/machine/model/vxRovanMachDef.h>

#include <rovan/messages/vxRovanResource.h>

#include <ranges>

namespace rovan
{
namespace
{

// Returns the first child of the parent that has the type. The position must have a parent, so it
// can't be a root. The object that stands there is itself among the children looked at.
vxRovanMachDef::Object FindBeside(vxRovanMachDef::Position position, mkdObjectType type)
{
    for (const auto& sibling : position->GetParent()->GetChildren())
        if (sibling->GetValue()->GetType() == type)
            return sibling->GetValue();
    return {};
}

} // namespace

vxRovanMachDef::vxRovanMachDef(Units units, bool listens) : MachineSections(units), MachineTrees(listens) {}

misc::vxAutoPointer<vxRovanMachDef> vxRovanMachDef::Clone(bool light) const
{
    const auto clone = misc::MakeAutoPointer<vxRovanMachDef>(GetUnits(), Listens());
    // The qualified call copies the sections alone. The trees are filled by CloneObjects, which
    // makes copies of the objects.
    clone->MachineSections::operator=(*this);
    clone->CloneObjects(*this, light);
    return clone;
}

void vxRovanMachDef::Scale(Units newUnits, const double& factor)
{
    // Objects don't get the factor itself, just whether it is exactly 1.
    ForEachObjectOfAllTrees([&](const Object& object) { object->SetUnits(newUnits, factor == 1.0); });
    MachineSections::Scale(newUnits, factor);
}

void vxRovanMachDef::ImportTree(const mkdKinematicTree& tree, const Object& parent)
{
    for (const auto& [object, carrier] : NamedTree::ListBelow(tree.GetRoot(), parent))
        AddObjectToMainTree(object, carrier);
}

void vxRovanMachDef::ImportSubtree(const mkdKinematicTree::Node& top, const Object& parent)
{
    // The top goes in first, because it is the carrier to which the objects below it are then
    // attached.
    AddObjectToMainTree(top.GetValue(), parent);
    for (const auto& [object, carrier] : NamedTree::ListBelow(top, top.GetValue()))
        AddObjectToMainTree(object, carrier);
}

void vxRovanMachDef::CopyMagazinesFrom(const vxRovanMachDef& other)
{
    for (const misc::vxstring& name : other.GetMagazineNames())
        for (const auto& [object, parent] : other.GetTreeTopDown(name))
            AddObject(object, parent, name);
}

void vxRovanMachDef::AddCollisionGroup(const misc::vxstring& name, const vxCollisionGroup& firstSide,
                                       const vxCollisionGroup& secondSide, bool skipChecks)
{
    const auto keepValid = [&](const vxCollisionGroup& side)
    {
        vxCollisionGroup valid;
        for (const misc::vxstring& object : side.GetNames())
            if (skipChecks || IsValidCollisionObject(object))
                valid.AddName(object);
        return valid;
    };
    const CollisionGroup group{name, keepValid(firstSide), keepValid(secondSide)};

    const auto& first = group.firstSide.GetNames();
    const auto& second = group.secondSide.GetNames();
    // Sizes before and after show whether a name was dropped. A group given with an empty side is
    // still stored as long as no name was dropped from either side.
    const bool hasLostNames =
        first.size() != firstSide.GetNames().size() || second.size() != secondSide.GetNames().size();
    if (hasLostNames && (first.empty() || second.empty()))
        return;
    StoreCollisionGroup(group);
}

bool vxRovanMachDef::IsValidCollisionObject(const misc::vxstring& name) const
{
    if (ContainsObjectInTree(name, {}))
        return true;
    if (IsMagazineObject(name))
        Messages::DisplayWarning(
            u"Magazine based object (" + name +
            u") can't be used in collision checking groups and will be ignored. Please reference mount adapters "
            u"instead.");
    else
        Messages::DisplayWarning(u"Undefined collision object: " + name);
    return false;
}

misc::vxstring vxRovanMachDef::GetWorkpieceName(const misc::vxstring& treeName) const
{
    // The map is walked from its end, so the first workpiece met is the last one in its order.
    for (const auto& [name, entry] : std::views::reverse(GetNameMap(treeName)))
        if (entry.type == mkdObjectType::WorkPiece)
            return name;
    return {};
}

vxRovanMachDef::Object vxRovanMachDef::GetStock(const misc::vxstring& name, const misc::vxstring& treeName) const
{
    // GetStockName passes on an empty name when there is no workpiece, so the name is checked
    // before its node is asked for.
    if (!ContainsObjectInTree(name, treeName))
        return {};
    return FindBeside(GetObjectNode(name, treeName), mkdObjectType::StockGeometry);
}

vxRovanMachDef::Object vxRovanMachDef::GetInitialStock(const misc::vxstring& name, const misc::vxstring& treeName) const
{
    return FindBeside(GetObjectNode(name, treeName), mkdObjectType::InitialStock);
}

misc::vxstring vxRovanMachDef::GetStockName(const misc::vxstring& treeName) const
{
    const Object stock = GetStock(GetWorkpieceName(treeName), treeName);
    return stock ? stock->GetName() : misc::vxstring();
}

void vxRovanMachDef::ClearListedObjects()
{
    // The loop runs over a copy, so changes to the list during MakeRoom can't invalidate it. Each
    // name is looked up just before its turn, so one that has left the main tree by then is
    // skipped.
    for (const misc::vxstring& name : std::vector(GetObjectsToClear())) // plug-ins are told
        if (ContainsObjectInTree(name, {}))
            MakeRoom(name);
}

} // namespace rovan
