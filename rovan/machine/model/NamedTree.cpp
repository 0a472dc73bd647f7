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

void NamedTree::AddObject(const Object& object, const Object& parent)
{
    const misc::vxstring& name = object->GetName();
    if (Contains(name))
        throw vxRovanMachDefSemanticException(codes::NameIsTaken, name);
    const Position above = parent ? GetPosition(parent->GetName()) : Position();
    m_names.emplace(name, vxMapValue{object->GetType(), m_tree->AddObject(object, above)});
}

void NamedTree::RemoveDescendants(const misc::vxstring& name, const std::function<void(const Object&)>& onRemoved)
{
    const Position position = GetPosition(name);
    while (!position->GetChildren().empty())
    {
        Position lowest(*position->GetChildren().front());
        while (!lowest->GetChildren().empty())
            lowest = Position(*lowest->GetChildren().front());
        Remove(lowest, onRemoved);
    }
}

void NamedTree::RemoveObject(const misc::vxstring& name, const std::function<void(const Object&)>& onRemoved)
{
    RemoveDescendants(name, onRemoved);
    Remove(GetPosition(name), onRemoved);
}

void NamedTree::Remove(Position position, const std::function<void(const Object&)>& onRemoved)
{
    const Object object = position->GetValue();
    const auto isObject = [&](const auto& entry) { return entry.second.position == position; };
    const auto entry = m_names.find(object->GetName());
    if (entry != m_names.end() && isObject(*entry))
        m_names.erase(entry);
    else
        std::erase_if(m_names, isObject); // it has got another name since it was added
    m_tree->RemoveObject(position);
    onRemoved(object);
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
    if (oldName == newName)
        return;
    if (Contains(newName))
        throw vxRovanMachDefSemanticException(codes::NameIsTaken, newName);
    auto entry = m_names.extract(oldName);
    entry.key() = newName;
    m_names.insert(std::move(entry));
}

std::vector<NamedTree::Placed> NamedTree::GetTopDown(mkdObjectTypes closedTypes) const
{
    std::vector<const Node*> open;
    const auto addChildren = [&](const Node& node)
    {
        const std::size_t first = open.size();
        for (const auto& child : node.GetChildren())
            open.push_back(child.get());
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
        if (!closedTypes.Contains(node.GetValue()->GetType()))
            addChildren(node);
    }
    return objects;
}

NamedTree NamedTree::Clone(bool light) const
{
    NamedTree clone(m_tree->Clone(light));
    const Node& root = clone.m_tree->GetRoot();
    for (Node* node = root.GetNext(root); node != nullptr; node = node->GetNext(root))
        clone.m_names[node->GetValue()->GetName()] = {node->GetValue()->GetType(), Position(*node)};
    return clone;
}

} // namespace rovan
