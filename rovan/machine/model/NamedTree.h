#pragma once

#include <rovan/machine/model/mkdObjectTypes.h>
#include <rovan/machine/model/vxMapValue.h>

#include <functional>
#include <vector>

namespace rovan
{

/// A kinematic tree whose objects are found by their names. No two have the same.
class ROVAN_API NamedTree
{
public:
    using Object = mkdKinematicTree::Object;
    using Node = mkdKinematicTree::Node;
    using Position = mkdKinematicTree::Position;

    /// An object and what carries it; null for a top-level object.
    struct Placed
    {
        Object object;
        Object parent;
    };

    explicit NamedTree(bool listens) : m_tree(misc::MakeAutoPointer<mkdKinematicTree>(listens)) {}
    NamedTree(const NamedTree&) = delete;
    NamedTree& operator=(const NamedTree&) = delete;
    NamedTree(NamedTree&&) noexcept = default;
    NamedTree& operator=(NamedTree&&) noexcept = default;
    ~NamedTree() = default;

    [[nodiscard]] mkdKinematicTree& GetTree() noexcept { return *m_tree; }
    [[nodiscard]] const mkdKinematicTree& GetTree() const noexcept { return *m_tree; }
    [[nodiscard]] const vxNameMap& GetNames() const noexcept { return m_names; }
    [[nodiscard]] bool Contains(const misc::vxstring& name) const { return m_names.contains(name); }

    /// @throws vxRovanMachDefSemanticException 10 for an unknown name, as do all operations below that take one
    [[nodiscard]] Position GetPosition(const misc::vxstring& name) const;

    /// @param parent null for a top-level object
    /// @throws vxRovanMachDefSemanticException 48 when the name is taken
    void AddObject(const Object& object, const Object& parent);

    /// Removes all that stands below the object, the lowest first. The function is called after each removal.
    void RemoveDescendants(const misc::vxstring& name, const std::function<void(const Object&)>& onRemoved);
    void RemoveObject(const misc::vxstring& name, const std::function<void(const Object&)>& onRemoved);

    void Clear();

    /// The object itself keeps its name.
    /// @throws vxRovanMachDefSemanticException 48 when another object has the new name
    void RenameEntry(const misc::vxstring& oldName, const misc::vxstring& newName);

    /// All objects, each before what it carries, and siblings by their names.
    /// @param closedTypes kinds of objects below which nothing is listed
    [[nodiscard]] std::vector<Placed> GetTopDown(mkdObjectTypes closedTypes) const;

    /// With copies of the objects.
    [[nodiscard]] NamedTree Clone(bool light) const;

private:
    explicit NamedTree(misc::vxAutoPointer<mkdKinematicTree> tree) noexcept : m_tree(std::move(tree)) {}

    void Remove(Position position, const std::function<void(const Object&)>& onRemoved);

    misc::vxAutoPointer<mkdKinematicTree> m_tree;
    vxNameMap m_names;
};

} // namespace rovan
