/*
 * Keeps a kinematic tree and a map from names to places in it in step: adding, removing and
 * clearing change both, while renaming changes the map alone. A lookup by name reads just the map.
 * A lookup by object or place tries the object's present name first and then goes through the
 * entries, since an object can get a new name without its entry following. The listings and the
 * clone walk the nodes of the tree instead.
 */
#include <rovan/machine/model/NamedTree.h>

#include <rovan/errors/vxRovanMachDefSemanticException.h>

#include <misc/messages/codes.h>

#include <algorithm>
#include <functional>

namespace rovan
{

NamedTree::Position NamedTree::GetPosition(const misc::vxstring& name) const
{
    const auto entry = m_names.find(name);
    if (entry == m_names.end())
        throw vxRovanMachDefSemanticException(codes::UnknownObject, name);
    return entry->second.position;
}

NamedTree::Position NamedTree::GetPosition(const Object& object) const
{
    const auto isPlace = [&](const auto& entry) { return entry.second.position->GetValue() == object; };
    auto entry = m_names.find(object->GetName());
    // An object entered as A and since called B has no entry under B, or finds another object
    // there. The search then goes through the entries and stops at A.
    if (entry == m_names.end() || !isPlace(*entry))
        entry = std::ranges::find_if(m_names, isPlace);
    return entry != m_names.end() ? entry->second.position : GetPosition(object->GetName());
}

vxNameMap::const_iterator NamedTree::FindEntry(Position position) const
{
    const auto isEntry = [&](const auto& entry) { return entry.second.position == position; };
    const auto entry = m_names.find(position->GetValue()->GetName());
    // Gives the end of the map when no entry has this place. GetName and Remove use the result
    // unchecked, so they need a place of this very tree.
    return entry != m_names.end() && isEntry(*entry) ? entry : std::ranges::find_if(m_names, isEntry);
}

void NamedTree::AddObject(const Object& object, const Object& parent)
{
    const misc::vxstring& name = object->GetName();
    if (Contains(name))
        throw vxRovanMachDefSemanticException(codes::NameIsTaken, name);
    // Found before anything is changed, so an unknown parent throws while tree and map are still
    // as they were.
    const Position above = parent ? GetPosition(parent) : Position();
    m_names.emplace(name, vxMapValue{object->GetType(), m_tree->AddObject(object, above)});
}

std::vector<NamedTree::Object> NamedTree::RemoveDescendants(Position position)
{
    std::vector<Object> removed;
    while (!position->GetChildren().empty())
    {
        // Going down by first children ends at an object that carries nothing. With A and B below
        // the position and C on A, the result is C, A, B.
        Position lowest(*position->GetChildren().front());
        while (!lowest->GetChildren().empty())
            lowest = Position(*lowest->GetChildren().front());
        removed.push_back(Remove(lowest));
    }
    return removed;
}

std::vector<NamedTree::Object> NamedTree::RemoveObject(Position position)
{
    std::vector<Object> removed = RemoveDescendants(position);
    removed.push_back(Remove(position));
    return removed;
}

NamedTree::Object NamedTree::Remove(Position position)
{
    Object object = position->GetValue();
    // The entry goes before the node, because FindEntry reads the object and its name through the
    // position.
    m_names.erase(FindEntry(position));
    m_tree->RemoveObject(position);
    return object;
}

void NamedTree::Clear()
{
    m_names.clear();
    m_tree->Clear();
}

void NamedTree::RenameEntry(const misc::vxstring& oldName, const misc::vxstring& newName)
{
    if (!Contains(oldName))
        throw vxRovanMachDefSemanticException(codes::UnknownObject, oldName);
    // Stands before the next check, which would otherwise find the entry itself and report its
    // name as taken.
    if (oldName == newName)
        return;
    if (Contains(newName))
        throw vxRovanMachDefSemanticException(codes::NameIsTaken, newName);
    // A key can't be changed inside the map. Taking the entry out and putting it back keeps its
    // type and position.
    auto entry = m_names.extract(oldName);
    entry.key() = newName;
    m_names.insert(std::move(entry));
}

std::vector<NamedTree::Placed> NamedTree::ListBelow(const Node& top, const Object& carrier)
{
    std::vector<Placed> objects;
    for (const Node* node = top.GetNext(top); node != nullptr; node = node->GetNext(top))
        objects.push_back({node->GetValue(), node->GetParent() == &top ? carrier : node->GetParent()->GetValue()});
    return objects;
}

std::vector<NamedTree::Placed> NamedTree::GetTopDown(mkdObjectTypes closedTypes) const
{
    std::vector<const Node*> open;
    const auto addChildren = [&](const Node& node)
    {
        const std::size_t first = open.size();
        for (const auto& child : node.GetChildren())
            open.push_back(child.get());
        // Only the children just added are sorted, in descending order, as the list is taken from
        // its end. A, B and C are stored as C, B, A, so A comes out first, and what it carries
        // comes before B.
        std::ranges::sort(open.begin() + static_cast<std::ptrdiff_t>(first),
                          open.end(),
                          std::greater(),
                          [](const auto* child) -> const misc::vxstring& { return child->GetValue()->GetName(); });
    };

    std::vector<Placed> objects;
    addChildren(m_tree->GetRoot());
    while (!open.empty())
    {
        const auto& node = *open.back();
        open.pop_back();
        objects.push_back({node.GetValue(), node.GetParent()->GetValue()});
        // An object of a closed type is still listed itself; only its children are left out.
        if (!closedTypes.Contains(node.GetValue()->GetType()))
            addChildren(node);
    }
    return objects;
}

NamedTree NamedTree::Clone(bool light) const
{
    NamedTree clone(m_tree->Clone(light));
    const Node& root = m_tree->GetRoot();
    const Node& clonedRoot = clone.m_tree->GetRoot();
    Node* copy = clonedRoot.GetNext(clonedRoot);
    for (Node* node = root.GetNext(root); node != nullptr; node = node->GetNext(root))
    {
        // Both trees are walked in step, so the copy must have its nodes in the same order. The
        // name comes from this map and not from the object, which may be called something else by
        // now.
        clone.m_names[GetName(Position(*node))] = {node->GetValue()->GetType(), Position(*copy)};
        copy = copy->GetNext(clonedRoot);
    }
    return clone;
}

} // namespace rovan
