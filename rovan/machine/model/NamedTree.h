#pragma once

#include <rovan/machine/model/mkdObjectTypes.h>
#include <rovan/machine/model/vxMapValue.h>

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

    /// Where the object itself stands, whatever it is called by now; else where the one of its name does.
    [[nodiscard]] Position GetPosition(const Object& object) const;

    /// The name by which the object is found here. It may have got another one since, in a tree that shares it.
    [[nodiscard]] const misc::vxstring& GetName(Position position) const { return FindEntry(position)->first; }

    /// @param parent null for a top-level object
    /// @throws vxRovanMachDefSemanticException 48 when the name is taken
    void AddObject(const Object& object, const Object& parent);

    /// Removes all that stands below an object, and returns it, the lowest first.
    std::vector<Object> RemoveDescendants(Position position);
    /// The same with the object itself as the last one.
    std::vector<Object> RemoveObject(Position position);

    void Clear();

    /// The object itself keeps its name.
    /// @throws vxRovanMachDefSemanticException 48 when another object has the new name
    void RenameEntry(const misc::vxstring& oldName, const misc::vxstring& newName);

    /// All that stands below a node of any tree, each object before what it carries, and siblings as they were added.
    /// The list stays good when that tree changes.
    /// @param carrier of those that stand directly on the node
    [[nodiscard]] static std::vector<Placed> ListBelow(const Node& top, const Object& carrier);

    /// All objects, each before what it carries, and siblings by their names.
    /// @param closedTypes kinds of objects below which nothing is listed
    [[nodiscard]] std::vector<Placed> GetTopDown(mkdObjectTypes closedTypes) const;

    /// The clone has copies of the objects.
    [[nodiscard]] NamedTree Clone(bool light) const;

private:
    explicit NamedTree(misc::vxAutoPointer<mkdKinematicTree> tree) noexcept : m_tree(std::move(tree)) {}

    [[nodiscard]] vxNameMap::const_iterator FindEntry(Position position) const;
    Object Remove(Position position);

    misc::vxAutoPointer<mkdKinematicTree> m_tree;
    vxNameMap m_names;
};

} // namespace rovan
