#pragma once

#include <rovan/errors/vxRovanMachDefSemanticException.h>
#include <rovan/machine/model/NamedTree.h>

#include <map>
#include <typeinfo>
#include <vector>

namespace rovan
{

class vxMachineKinematicsProcessorPlugin;

/// The objects of a machine: those of its main tree, and those of magazines, whose trees can be mounted in it.
///
/// Where an operation takes the name of a tree, the empty one is the main tree and any other a magazine. Names are
/// unique within a tree and are told apart by case. Lists of names are in the order of their characters, children in
/// the order in which they were added.
///
/// Errors are vxRovanMachDefSemanticException with the name in question: 10 for an unknown object, 176 for an unknown
/// magazine, 48 for a name that is taken.
class ROVAN_API MachineTrees
{
public:
    using Object = mkdKinematicTree::Object;
    using Position = mkdKinematicTree::Position;
    using Placed = NamedTree::Placed;
    using Plugin = misc::vxAutoPointer<vxMachineKinematicsProcessorPlugin>;

    // Trees

    [[nodiscard]] const mkdKinematicTree& GetTree(const misc::vxstring& treeName = {}) const;
    [[nodiscard]] const vxNameMap& GetNameMap(const misc::vxstring& treeName = {}) const;

    [[nodiscard]] std::vector<misc::vxstring> GetMagazineNames() const;
    [[nodiscard]] bool HasMagazineTree(const misc::vxstring& name) const { return m_magazines.contains(name); }
    void AddMagazineTree(const misc::vxstring& name);
    void RemoveMagazineTree(const misc::vxstring& name);
    void RenameMagazineTree(const misc::vxstring& oldName, const misc::vxstring& newName);

    // Editing

    /// Hears of all objects that are added and removed from now on, each time when that is done.
    void AddPlugin(const Plugin& plugin) { m_plugins.push_back(plugin); }

    /// Adds a magazine, too, when there is none of that name.
    /// @param parent null for a top-level object
    /// @throws misc::vxException 10, and not the class of the other errors, when the tree doesn't hold the parent
    void AddObject(const Object& object, const Object& parent, const misc::vxstring& treeName = {});

    /// The same without telling anybody.
    void AddObjectToMainTree(const Object& object, const Object& parent);

    /// Removes the object and all that stands below it.
    void RemoveObject(const Object& object, const misc::vxstring& treeName = {});
    void RemoveDescendants(const misc::vxstring& name);

    /// The same for the time in which others stand there: what belongs to the machine, and to no magazine, isn't lost.
    void MakeRoom(const misc::vxstring& name);
    /// Puts back what had to make room. Nothing else may stand there by then.
    /// @returns it, each object before what it carries
    std::vector<Placed> ReturnReplaced();
    /// Whether an object of that name had to make room, and comes back.
    [[nodiscard]] bool HasReplaced(const misc::vxstring& name) const;

    /// To be called after the object was given its new name.
    void RenameObjectEntry(const misc::vxstring& oldName, const misc::vxstring& newName,
                           const misc::vxstring& treeName = {});

    // Single objects

    [[nodiscard]] bool ContainsObjectInTree(const misc::vxstring& name, const misc::vxstring& treeName) const;
    [[nodiscard]] bool ContainsObject(const misc::vxstring& name) const;

    /// Whether the object is in a magazine and not in the main tree.
    [[nodiscard]] bool IsMagazineObject(const misc::vxstring& name) const { return !FindOwnerName(name).empty(); }

    /// The last magazine that holds the object; empty when the main tree does, or none.
    [[nodiscard]] misc::vxstring FindOwnerName(const misc::vxstring& name) const;

    [[nodiscard]] Position GetObjectNode(const misc::vxstring& name, const misc::vxstring& treeName = {}) const;
    [[nodiscard]] Object GetKinematicObject(const misc::vxstring& name, const misc::vxstring& treeName = {}) const;

    /// The object as what the caller needs: `GetObject<mkdAxis>(u"X", definition.GetNameMap())`.
    /// @throws vxRovanMachDefException with the code of the class, and the name, when there is no such name
    /// @throws misc::vxException "NMI" for an object of another class
    template <class T>
    [[nodiscard]] static misc::vxAutoPointer<T> GetObject(const misc::vxstring& name, const vxNameMap& names);

    /// The first object of that kind from the top down, or an empty name.
    [[nodiscard]] static misc::vxstring FindFirstOfType(Position branch, mkdObjectType type);

    // Many objects

    /// @param name empty for the top-level objects of the main tree, whatever the tree's name
    [[nodiscard]] std::vector<misc::vxstring> GetChildNames(const misc::vxstring& name,
                                                            const misc::vxstring& treeName = {}) const;

    /// Calls the function with all objects of a tree by their names. It may remove, add and rename objects.
    template <class Function>
    void ForEachObject(Function function, mkdObjectTypes types = mkdObjectTypes::All(),
                       const misc::vxstring& treeName = {}) const
    {
        for (const Object& object : ListObjects(types, treeName))
            function(object);
    }

    /// Those of the main tree, then what has made room for others, then those of the magazines.
    template <class Function>
    void ForEachObjectOfAllTrees(Function function) const
    {
        ForEachObject(function);
        for (const Placed& placed : std::vector(m_replaced))
            function(placed.object);
        for (const misc::vxstring& name : GetMagazineNames())
            ForEachObject(function, mkdObjectTypes::All(), name);
    }

    /// The machine itself, each object before what it carries, and siblings by their names. What is mounted on adapters
    /// does not belong to it, except in old machines.
    /// @param closedTypes kinds of objects below which nothing is listed
    [[nodiscard]] std::vector<Placed>
    GetMainTreeTopDown(mkdObjectTypes closedTypes = mkdObjectType::MountAdapter) const;

    /// All objects, each before what it carries, and siblings as they were added.
    [[nodiscard]] std::vector<Placed> GetTreeTopDown(const misc::vxstring& treeName) const;

protected:
    explicit MachineTrees(bool listens) : m_listens(listens), m_mainTree(listens) {}
    ~MachineTrees() = default;

    [[nodiscard]] bool Listens() const noexcept { return m_listens; }

    /// Takes copies of all objects of the other in the place of its own.
    void CloneObjects(const MachineTrees& other, bool light);

private:
    void CloneReplaced(const MachineTrees& other, bool light);
    [[nodiscard]] bool IsInMagazine(const Object& object) const;
    [[nodiscard]] const NamedTree& FindTree(const misc::vxstring& treeName) const;
    [[nodiscard]] NamedTree& FindTree(const misc::vxstring& treeName);
    [[nodiscard]] std::vector<Object> ListObjects(mkdObjectTypes types, const misc::vxstring& treeName) const;
    [[nodiscard]] static const Object& FindObject(const misc::vxstring& name, const vxNameMap& names,
                                                  const std::type_info& kind);
    void TellOfAddition(Object object, Object parent) const;
    void TellOfRemoval(const std::vector<Object>& objects) const;

    bool m_listens;
    NamedTree m_mainTree;
    std::map<misc::vxstring, NamedTree> m_magazines;
    std::vector<Placed> m_replaced; ///< see MakeRoom; each object before what it carries
    std::vector<Plugin> m_plugins;
};

template <class T>
misc::vxAutoPointer<T> MachineTrees::GetObject(const misc::vxstring& name, const vxNameMap& names)
{
    const auto object = misc::DynamicPointerCast<T>(FindObject(name, names, typeid(T)));
    if (!object)
        throw misc::vxException(0, u"NMI");
    return object;
}

} // namespace rovan
