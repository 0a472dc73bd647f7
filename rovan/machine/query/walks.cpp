/*
 * Walks the parent and child links of the kinematic trees and hands back objects or their names.
 * The searches below a target first find its node, then pass it to the collectors, which never
 * include the node they start from. The walks upwards start at the parent, so an object never
 * finds itself, and they end at the first node without a value. Collectors read nodes only, so
 * what they return is a new list that callers may change, as some functions here do.
 */
#include <rovan/machine/query/walks.h>

#include <rovan/machine/query/kinds.h>

#include <algorithm>

namespace rovan::vxRovanMachDefHelper
{
namespace
{

/// Null when the tree doesn't hold it; the root for no target.
const Node* FindTarget(const mkdKinematicTree& tree, const Object& target)
{
    const Node& root = tree.GetRoot();
    if (!target)
        return &root;
    // Starts behind the root, whose value isn't looked at; the loop reads a name from each node it
    // visits.
    const Node* node = root.GetNext(root);
    // Names decide, not pointers, so a target taken from another copy of the machine finds its
    // counterpart in this tree.
    while (node != nullptr && node->GetValue()->GetName() != target->GetName())
        node = node->GetNext(root);
    return node;
}

// The loop ends at a match or at a node without a value, so the value it returns is either the one
// sought or null.
Object FindAbove(const vxRovanMachDef& definition, const misc::vxstring& name, mkdObjectType type)
{
    const Node* node = definition.GetObjectNode(name)->GetParent();
    while (node->GetValue() && node->GetValue()->GetType() != type)
        node = node->GetParent();
    return node->GetValue();
}

} // namespace

Objects CollectSubtree(const Node& top)
{
    Objects objects;
    for (const Node* node = top.GetNext(top); node != nullptr; node = node->GetNext(top))
        objects.push_back(node->GetValue());
    return objects;
}

Objects CollectChildren(const Node& top)
{
    Objects objects;
    for (const auto& child : top.GetChildren())
        objects.push_back(child->GetValue());
    return objects;
}

// Works from the leaves up: each branch is filtered before it is judged. A held object that went
// with an inner branch no longer counts against the outer one. Of a fixture that carries another
// fixture with a tool, only the inner one goes, with its tool. The top itself is not tested.
Objects CollectSubtreeFiltered(const Node& top, mkdObjectTypes branchKinds, mkdObjectTypes heldKinds)
{
    const auto isHeld = [&](const Object& object) { return heldKinds.Contains(object->GetType()); };
    Objects objects;
    for (const auto& child : top.GetChildren())
    {
        const Objects below = CollectSubtreeFiltered(*child, branchKinds, heldKinds);
        // Going on here drops the child and all below it, since neither has been added yet.
        if (branchKinds.Contains(child->GetValue()->GetType()) && std::ranges::any_of(below, isHeld))
            continue;
        objects.push_back(child->GetValue());
        objects.insert(objects.end(), below.begin(), below.end());
    }
    return objects;
}

Objects CollectMatchingNodes(const mkdKinematicTree& tree, const Object& target)
{
    const Node* const top = FindTarget(tree, target);
    return top != nullptr ? CollectSubtree(*top) : Objects();
}

Objects CollectMatchingChildren(const mkdKinematicTree& tree, const Object& target)
{
    const Node* const top = FindTarget(tree, target);
    return top != nullptr ? CollectChildren(*top) : Objects();
}

Objects CollectMatchingNodesFiltered(const mkdKinematicTree& tree, const Object& target, mkdObjectTypes branchKinds,
                                     mkdObjectTypes heldKinds)
{
    const Node* const top = FindTarget(tree, target);
    return top != nullptr ? CollectSubtreeFiltered(*top, branchKinds, heldKinds) : Objects();
}

Objects CollectChildrenOfKind(const vxRovanMachDef& definition, const Object& target, mkdObjectType type)
{
    Objects children = CollectMatchingChildren(definition.GetTree(), target);
    // Only direct children are there to choose from; one of the kind further down isn't found.
    std::erase_if(children, [&](const Object& child) { return child->GetType() != type; });
    return children;
}

// Looks into the name map itself, as GetObjectNode would throw for an unknown name where this has
// to give null.
Object GetParent(const vxRovanMachDef& definition, const misc::vxstring& name, const misc::vxstring& treeName)
{
    const vxNameMap& names = definition.GetNameMap(treeName);
    const auto entry = names.find(name);
    return entry != names.end() ? entry->second.position->GetParent()->GetValue() : Object();
}

Objects GetSiblings(const vxRovanMachDef& definition, const misc::vxstring& name, const misc::vxstring& treeName)
{
    const auto position = definition.GetObjectNode(name, treeName);
    Objects siblings = CollectChildren(*position->GetParent());
    // The parent's children include the object itself, so it has to come out again.
    std::erase(siblings, position->GetValue());
    return siblings;
}

Objects GetAncestors(const vxNameMap& names, const misc::vxstring& name)
{
    Objects ancestors;
    if (const auto entry = names.find(name); entry != names.end())
        for (const Node* node = entry->second.position->GetParent(); node->GetValue(); node = node->GetParent())
            ancestors.push_back(node->GetValue());
    return ancestors;
}

Object GetRotationalAxisAbove(const vxRovanMachDef& definition, const misc::vxstring& name)
{
    return FindAbove(definition, name, mkdObjectType::RotationalAxis);
}

Object GetTranslationalAxisAbove(const vxRovanMachDef& definition, const misc::vxstring& name)
{
    return FindAbove(definition, name, mkdObjectType::TranslationalAxis);
}

Object GetRevolvingSetAbove(const vxRovanMachDef& definition, const misc::vxstring& name)
{
    // The check has to come first, because FindAbove throws for a name that the main tree doesn't
    // hold.
    return definition.ContainsObjectInTree(name, {}) ? FindAbove(definition, name, mkdObjectType::RevolvingSet)
                                                     : Object();
}

// Each match on the way up replaces the one before, so the last one, the highest, remains. With an
// axis that carries transform A, which carries adapter B, which carries the object, the walk meets
// B, then A, and gives A. Whatever lies beyond the axis is not reached.
misc::vxstring GetTopTransformBelowAxis(const vxRovanMachDef& definition, const misc::vxstring& name)
{
    constexpr mkdObjectTypes Sought = mkdObjectType::CoordinateTransform | mkdObjectType::MountAdapter;
    misc::vxstring highest;
    const Node* node = definition.GetObjectNode(name)->GetParent();
    for (; node->GetValue() && !IsAxis(*node->GetValue()); node = node->GetParent())
        if (Sought.Contains(node->GetValue()->GetType()))
            highest = node->GetValue()->GetName();
    return highest;
}

std::vector<misc::vxstring> ExpandNames(const vxRovanMachDef& definition, const std::vector<misc::vxstring>& names)
{
    std::vector<misc::vxstring> expanded;
    for (const misc::vxstring& name : names)
    {
        const auto position = definition.GetObjectNode(name);
        // Tests only the names that are given: a mount adapter that stands below one of them stays
        // in the list.
        if (position->GetValue()->GetType() == mkdObjectType::MountAdapter)
            continue;
        expanded.push_back(name);
        // Nothing removes duplicates. If b stands on a and both are named, the result is a, b, b.
        for (const Object& object : CollectSubtree(*position))
            expanded.push_back(object->GetName());
    }
    return expanded;
}

} // namespace rovan::vxRovanMachDefHelper
