/*
 * Answers questions about names and kinds from a tree's name map, whose entries hold an object's
 * kind and its node. Lookups by kind run through the map and keep its order, while lookups below
 * an object go from its entry to the node and walk the tree from there. The finders of a single
 * workpiece, stock or tool first collect the names of that kind, then prefer a conventional name
 * among them.
 */
#include <rovan/machine/query/names.h>

#include <rovan/machine/query/kinds.h>

#include <rovan/errors/vxRovanMachDefSemanticException.h>
#include <rovan/machine/model/mkdPolygonalGeometry.h>

#include <misc/messages/codes.h>

#include <algorithm>

namespace rovan::vxRovanMachDefHelper
{
namespace
{

using Node = mkdKinematicTree::Node;

const Node* FindNode(const vxNameMap& names, const misc::vxstring& name)
{
    const auto entry = names.find(name);
    return entry != names.end() ? &*entry->second.position : nullptr;
}

// An empty list gives an empty name, which FindWork takes to mean that there is no workpiece.
misc::vxstring PickName(const std::vector<misc::vxstring>& names, const misc::vxstring& preferred)
{
    if (names.empty() || std::ranges::find(names, preferred) != names.end())
        return names.empty() ? misc::vxstring() : preferred;
    return names.front();
}

} // namespace

std::vector<misc::vxstring> CollectNamesOfKind(const vxNameMap& names, mkdObjectTypes types)
{
    std::vector<misc::vxstring> found;
    for (const auto& [name, entry] : names)
        if (types.Contains(entry.type))
            found.push_back(name);
    return found;
}

std::vector<misc::vxstring> CollectNamesOfKindInAllTrees(const vxRovanMachDef& definition, mkdObjectTypes types)
{
    std::vector<misc::vxstring> found = CollectNamesOfKind(definition.GetNameMap(), types);
    // An object mounted from a magazine is in both trees, so its name can come more than once.
    for (const misc::vxstring& magazine : definition.GetMagazineNames())
        std::ranges::move(CollectNamesOfKind(definition.GetNameMap(magazine), types), std::back_inserter(found));
    return found;
}

std::vector<misc::vxstring> FindByName(const vxNameMap& names, const misc::vxstring& name, mkdObjectType type)
{
    std::vector<misc::vxstring> found;
    // The walk starts after the named object, so that object is never among the results. An
    // unknown name leaves the list empty.
    if (const Node* const top = FindNode(names, name))
        for (const Node* node = top->GetNext(*top); node != nullptr; node = node->GetNext(*top))
            if (node->GetValue()->GetType() == type)
                found.push_back(node->GetValue()->GetName());
    return found;
}

misc::vxstring FindFirstOfKindBelow(const vxNameMap& names, const misc::vxstring& name, mkdObjectType type)
{
    const std::vector<misc::vxstring> found = FindByName(names, name, type);
    return found.empty() ? misc::vxstring() : found.front();
}

misc::vxstring FindChildOfKind(const vxNameMap& names, const misc::vxstring& name, mkdObjectType type)
{
    if (const Node* const node = FindNode(names, name))
        for (const auto& child : node->GetChildren())
            if (child->GetValue()->GetType() == type)
                return child->GetValue()->GetName();
    return {};
}

bool FindInSubtree(const vxNameMap& names, const misc::vxstring& name, const misc::vxstring& target)
{
    // Climbs from the target, which takes only as many steps as the target is deep. With an
    // unknown name top is null, so the climb runs on until node is null too and the answer is
    // false.
    const Node* const top = FindNode(names, name);
    const Node* node = FindNode(names, target);
    while (node != nullptr && node != top)
        node = node->GetParent();
    return node != nullptr;
}

misc::vxstring FindWorkpiece(const vxNameMap& names)
{
    const std::vector<misc::vxstring> workpieces = CollectNamesOfKind(names, mkdObjectType::WorkPiece);
    const misc::vxstring name = PickName(workpieces, u"workpiece");
    // PickName falls back to the first entry, so any other result calls for a second try. From "a"
    // and "werkstueck" the first call gives "a" and the second "werkstueck".
    return name == u"workpiece" ? name : PickName(workpieces, u"werkstueck");
}

misc::vxstring FindStock(const vxNameMap& names)
{
    return PickName(CollectNamesOfKind(names, mkdObjectType::StockGeometry), u"stock");
}

misc::vxstring FindTool(const vxNameMap& names)
{
    return PickName(CollectNamesOfKind(names, mkdObjectType::HeldTool), u"tool");
}

misc::vxstring FindWork(const vxNameMap& names)
{
    const misc::vxstring workpiece = FindWorkpiece(names);
    return workpiece.empty() ? FindStock(names) : workpiece;
}

misc::vxstring FindWorkpieceOf(const vxNameMap& names, const misc::vxstring& name)
{
    // First means first by name, not nearest in the tree. The named object itself counts when it
    // is a workpiece.
    for (const misc::vxstring& workpiece : CollectNamesOfKind(names, mkdObjectType::WorkPiece))
        if (FindInSubtree(names, name, workpiece))
            return workpiece;
    throw vxRovanMachDefSemanticException(codes::NoWorkpieceBelow, name);
}

std::vector<misc::vxstring> GetHousingNames(const vxNameMap& names)
{
    std::vector<misc::vxstring> found = CollectNamesOfKind(names, mkdObjectTypes::All());
    // The text may stand anywhere in the name, not just at its start.
    std::erase_if(found,
                  [](const misc::vxstring& name) { return name.View().find(u"mh_") == std::u16string_view::npos; });
    return found;
}

std::size_t CountObjectsOfKind(const vxNameMap& names, mkdObjectType type)
{
    constexpr mkdObjectTypes NeverCounted =
        mkdObjectType::CoordinateTransform | mkdObjectType::RevolvingSet | mkdObjectType::MountAdapter;
    const auto matches = [&](const auto& entry)
    {
        // Asks for the class instead of the kind, so that fixtures and other kinds with a mesh
        // count as well.
        if (type == mkdObjectType::PolygonalGeometry)
            return dynamic_cast<const mkdPolygonalGeometry*>(entry.second.position->GetValue().Get()) != nullptr;
        // Asking for one of the carrying kinds gives 0, even if the tree has some.
        return entry.second.type == type && !NeverCounted.Contains(type);
    };
    return static_cast<std::size_t>(std::ranges::count_if(names, matches));
}

mkdObjectType GetObjectTypeByName(const vxRovanMachDef& definition, const misc::vxstring& name)
{
    return definition.GetKinematicObject(name)->GetType();
}

vxRovanMachDef::Object GetRotationalAxis(const vxRovanMachDef& definition, std::uint32_t index)
{
    if (index == 0)
        throw misc::vxException(0, u"Rotational axis index invalid!");
    const auto axes = CollectNamesOfKind(definition.GetNameMap(), mkdObjectType::RotationalAxis);
    // Axes "A" and "C" have the numbers 1 and 2, and 3 gives null. The order goes by characters,
    // so "A10" comes before "A2", and a new or renamed axis can shift the numbers of others.
    return index <= axes.size() ? definition.GetKinematicObject(axes[index - 1]) : vxRovanMachDef::Object();
}

std::vector<misc::vxstring> GetCollisionPartners(const vxRovanMachDef& definition, const misc::vxstring& name)
{
    const auto contains = [&](const vxCollisionGroup& side)
    { return std::ranges::find(side.GetNames(), name) != side.GetNames().end(); };
    std::vector<misc::vxstring> partners;
    // A group adds the side opposite the object. When the object is on both sides, the second side
    // alone is added.
    for (const auto& [groupName, group] : definition.GetCollisionGroups())
        if (contains(group.firstSide))
            std::ranges::copy(group.secondSide.GetNames(), std::back_inserter(partners));
        else if (contains(group.secondSide))
            std::ranges::copy(group.firstSide.GetNames(), std::back_inserter(partners));
    return partners;
}

} // namespace rovan::vxRovanMachDefHelper
