#pragma once

#include <rovan/errors/vxRovanMachDefException.h>
#include <rovan/machine/model/NamedTree.h>
#include <rovan/machine/model/mkdObjectTypes.h>
#include <rovan/machine/model/vxCollisionGroup.h>
#include <rovan/machine/model/vxMachineKinematicsProcessorPlugin.h>
#include <rovan/machine/model/vxPreprocessorRecord.h>

#include <post/vxGenericPostDef.h>

#include <misc/files/vxFileName.h>

#include <functional>
#include <map>
#include <string>
#include <vector>

namespace rovan
{

class mkdAxis;
class mkdGeometry;

/// The error for an unknown name says what was looked for. A class without a number of its own has its base's.
constexpr std::uint32_t GetUnknownObjectError(const mkdHeldTool*)
{
    return 23;
}
constexpr std::uint32_t GetUnknownObjectError(const mkdWorkPiece*)
{
    return 111;
}
constexpr std::uint32_t GetUnknownObjectError(const mkdStockGeometry*)
{
    return 112;
}
constexpr std::uint32_t GetUnknownObjectError(const mkdToolpathGeometry*)
{
    return 113;
}
constexpr std::uint32_t GetUnknownObjectError(const mkdAxis*)
{
    return 114;
}
constexpr std::uint32_t GetUnknownObjectError(const mkdFixture*)
{
    return 133;
}
constexpr std::uint32_t GetUnknownObjectError(const mkdCoordinateTransform*)
{
    return 137;
}
constexpr std::uint32_t GetUnknownObjectError(const mkdPolygonalGeometry*)
{
    return 210;
}
constexpr std::uint32_t GetUnknownObjectError(const mkdRotationalAxis*)
{
    return 211;
}
constexpr std::uint32_t GetUnknownObjectError(const mkdGeometry*)
{
    return 213;
}

/// Objects of the main tree that must not touch each other: those of one side those of the other.
struct ROVAN_API CollisionGroup
{
    misc::vxstring name;
    vxCollisionGroup firstSide;
    vxCollisionGroup secondSide;

    bool operator==(const CollisionGroup&) const = default;
};

/// The post definitions of a machine's file as they stand there, for who saves the machine without knowing them.
struct ROVAN_API PostDefinitionText
{
    std::string xml;                                                        ///< elements in UTF-8
    measures::vxMeasurable::Units units = measures::vxUnitsFactory::Metric; ///< of the lengths in them
};

/// A machine: the tree of its objects, the magazines whose trees can be mounted in it, and what else its file says.
///
/// Where an operation takes the name of a tree, the empty one is the main tree and any other a magazine. Names are
/// unique within a tree and are told apart by case. Lists of names are in the order of their characters, children in
/// the order in which they were added.
///
/// Errors are vxRovanMachDefSemanticException with the name in question: 10 for an unknown object, 176 for an unknown
/// magazine, 48 for a name that is taken.
class ROVAN_API vxRovanMachDef : public measures::vxMeasurable
{
public:
    using Object = mkdKinematicTree::Object;
    using Position = mkdKinematicTree::Position;
    using Matrix = mkdKinematicObject::Matrix;
    using Plugin = misc::vxAutoPointer<vxMachineKinematicsProcessorPlugin>;
    using CollisionGroups = std::map<misc::vxstring, CollisionGroup>;

    using Placed = NamedTree::Placed;

    /// @param listens whether the trees place their objects. A definition that only describes leaves that to others.
    vxRovanMachDef(Units units, bool listens);

    /// With copies of all objects and without plug-ins.
    [[nodiscard]] misc::vxAutoPointer<vxRovanMachDef> Clone(bool light) const;

    // What the file says beside the objects

    [[nodiscard]] const misc::vxstring& GetName() const noexcept { return m_sections.name; }
    void SetName(const misc::vxstring& name) { m_sections.name = name; }
    [[nodiscard]] const misc::vxstring& GetControllerName() const noexcept { return m_sections.controllerName; }
    void SetControllerName(const misc::vxstring& name) { m_sections.controllerName = name; }

    /// How the machine is looked at first. Its translation keeps its numbers when the units change.
    [[nodiscard]] const Matrix& GetViewTransform() const noexcept { return m_sections.viewTransform; }
    void SetViewTransform(const Matrix& transform) noexcept { m_sections.viewTransform = transform; }

    /// The version of the file's format.
    [[nodiscard]] float GetVersion() const noexcept { return m_sections.version; }
    void SetVersion(float version) noexcept { m_sections.version = version; }
    [[nodiscard]] static float GetCurrentVersion() noexcept { return CurrentVersion; }

    [[nodiscard]] const std::vector<vxPreprocessorRecord>& GetPreprocessorDefinitions() const noexcept
    {
        return m_sections.preprocessors;
    }
    void SetPreprocessorDefinitions(std::vector<vxPreprocessorRecord> definitions);
    void AddPreprocessorDefinition(const vxPreprocessorRecord& definition);

    /// Copies the scripts beside the file of the machine. The user is warned of each that can't be copied.
    /// @param folder with its last backslash
    void CopyPreprocessorFiles(const misc::vxstring& folder) const;

    /// All files that the definition names, in the order in which they were found.
    [[nodiscard]] const std::vector<misc::vxFileName>& GetReferencedFiles() const noexcept
    {
        return m_sections.referencedFiles;
    }
    void AddReferencedFile(const misc::vxFileName& file) { m_sections.referencedFiles.push_back(file); }

    [[nodiscard]] const std::vector<vxGenericPostDef>& GetPostDefinitions() const noexcept
    {
        return m_sections.postDefinitions;
    }
    /// Converts them to the units of this definition.
    void SetPostDefinitions(std::vector<vxGenericPostDef> definitions);

    /// Changes neither with the post definitions nor with the units of this definition.
    [[nodiscard]] const PostDefinitionText& GetPostDefinitionText() const noexcept
    {
        return m_sections.postDefinitionText;
    }
    void SetPostDefinitionText(PostDefinitionText text) { m_sections.postDefinitionText = std::move(text); }

    /// Objects of the main tree under which the loaded programme has mounted others.
    [[nodiscard]] const std::vector<misc::vxstring>& GetObjectsToClear() const noexcept
    {
        return m_sections.objectsToClear;
    }
    void SetObjectsToClear(std::vector<misc::vxstring> names) { m_sections.objectsToClear = std::move(names); }
    /// Removes what stands below them. Names that the main tree doesn't hold are left out.
    void ClearListedObjects();

    // Collision groups

    [[nodiscard]] const CollisionGroups& GetCollisionGroups() const noexcept { return m_sections.collisionGroups; }
    void SetCollisionGroups(CollisionGroups groups) { m_sections.collisionGroups = std::move(groups); }

    /// Adds a group, or puts it in the place of the one with this name. Names that can't be checked for collisions are
    /// left out, of which the user is warned; when a side loses its last name that way, nothing changes.
    void AddCollisionGroup(const misc::vxstring& name, const vxCollisionGroup& firstSide,
                           const vxCollisionGroup& secondSide, bool skipChecks);
    void RemoveCollisionGroup(const misc::vxstring& name);

    /// Only objects of the main tree can be checked. The user is warned of others.
    [[nodiscard]] bool IsValidCollisionObject(const misc::vxstring& name) const;

    // Editing the trees

    /// Hears of all objects that are added and removed from now on. It must not edit the trees meanwhile.
    void AddPlugin(const Plugin& plugin) { m_plugins.push_back(plugin); }

    void AddMagazineTree(const misc::vxstring& name);
    void RemoveMagazineTree(const misc::vxstring& name);
    void RenameMagazineTree(const misc::vxstring& oldName, const misc::vxstring& newName);

    /// Adds a magazine, too, when there is none of that name.
    /// @param parent null for a top-level object
    /// @throws misc::vxException 10, and not the class of the other errors, when the tree doesn't hold the parent
    void AddObject(const Object& object, const Object& parent, const misc::vxstring& treeName = {});

    /// The same without telling anybody.
    void AddObjectToMainTree(const Object& object, const Object& parent);

    /// Adds all objects of another tree, which are then in both, below the parent.
    void ImportTree(const mkdKinematicTree& tree, const Object& parent);

    /// Adds the objects of the other's magazines, which are then in both.
    void CopyMagazinesFrom(const vxRovanMachDef& other);

    /// Removes the object and all that stands below it.
    void RemoveObject(const Object& object, const misc::vxstring& treeName = {});
    void RemoveDescendants(const misc::vxstring& name);

    /// To be called after the object was given its new name.
    void RenameObjectEntry(const misc::vxstring& oldName, const misc::vxstring& newName,
                           const misc::vxstring& treeName = {});

    // Trees and their objects

    [[nodiscard]] bool HasMagazineTree(const misc::vxstring& name) const { return m_magazines.contains(name); }
    [[nodiscard]] std::vector<misc::vxstring> GetMagazineNames() const;
    [[nodiscard]] const mkdKinematicTree& GetTree(const misc::vxstring& treeName = {}) const;
    [[nodiscard]] const vxNameMap& GetNameMap(const misc::vxstring& treeName = {}) const;

    [[nodiscard]] bool ContainsObjectInTree(const misc::vxstring& name, const misc::vxstring& treeName) const;
    [[nodiscard]] bool ContainsObject(const misc::vxstring& name) const;

    /// Whether the object is in a magazine and not in the main tree.
    [[nodiscard]] bool IsMagazineObject(const misc::vxstring& name) const { return !FindOwnerName(name).empty(); }

    /// The last magazine that holds the object; empty when the main tree does, or none.
    [[nodiscard]] misc::vxstring FindOwnerName(const misc::vxstring& name) const;

    [[nodiscard]] Position GetObjectNode(const misc::vxstring& name, const misc::vxstring& treeName = {}) const;
    [[nodiscard]] Object GetKinematicObject(const misc::vxstring& name, const misc::vxstring& treeName = {}) const;

    /// @param name empty for the top-level objects of the main tree, whatever the tree's name
    [[nodiscard]] std::vector<misc::vxstring> GetChildNames(const misc::vxstring& name,
                                                            const misc::vxstring& treeName = {}) const;

    /// The object as what the caller needs: `GetObject<mkdAxis>(u"X", definition.GetNameMap())`.
    /// @throws vxRovanMachDefException with the code of the class when there is no such name
    /// @throws misc::vxException "NMI" for an object of another class
    template <class T>
    [[nodiscard]] static misc::vxAutoPointer<T> GetObject(const misc::vxstring& name, const vxNameMap& names);

    /// The first object of that kind from the top down, or an empty name.
    [[nodiscard]] static misc::vxstring FindFirstOfType(Position branch, mkdObjectType type);

    /// The last workpiece by name, or an empty name.
    [[nodiscard]] misc::vxstring GetWorkpieceName(const misc::vxstring& treeName = {}) const;

    /// The stock that stands beside the object, on the same parent; null when there is none.
    [[nodiscard]] Object GetStock(const misc::vxstring& name, const misc::vxstring& treeName = {}) const;
    [[nodiscard]] Object GetInitialStock(const misc::vxstring& name, const misc::vxstring& treeName = {}) const;
    [[nodiscard]] misc::vxstring GetStockName(const misc::vxstring& treeName = {}) const;

    /// All objects of a tree by their names, which the function may remove, add to and rename.
    void ForEachObject(const std::function<void(const Object&)>& function, mkdObjectTypes types = mkdObjectTypes::All(),
                       const misc::vxstring& treeName = {}) const;

    /// Those of the main tree, then those of the magazines.
    void ForEachObjectOfAllTrees(const std::function<void(const Object&)>& function) const;

    /// The machine itself, each object before what it carries, and siblings by their names. What is mounted on adapters
    /// does not belong to it.
    [[nodiscard]] std::vector<Placed> GetMainTreeTopDown() const;

    /// All objects, each before what it carries, and siblings as they were added.
    [[nodiscard]] std::vector<Placed> GetTreeTopDown(const misc::vxstring& treeName) const;

protected:
    /// Converts the objects and the post definitions.
    void Scale(Units newUnits, const double& factor) override;

private:
    static constexpr float CurrentVersion = 1.8f;

    struct Sections
    {
        misc::vxstring name;
        misc::vxstring controllerName;
        Matrix viewTransform;
        float version = CurrentVersion;
        CollisionGroups collisionGroups;
        std::vector<vxPreprocessorRecord> preprocessors;
        std::vector<misc::vxFileName> referencedFiles;
        std::vector<vxGenericPostDef> postDefinitions;
        PostDefinitionText postDefinitionText;
        std::vector<misc::vxstring> objectsToClear;
    };

    [[nodiscard]] const NamedTree& FindTree(const misc::vxstring& treeName) const;
    [[nodiscard]] NamedTree& FindTree(const misc::vxstring& treeName);
    [[nodiscard]] static Object FindBeside(Position position, mkdObjectType type);
    void TellOfRemoval(const Object& object) const;

    bool m_listens;
    NamedTree m_mainTree;
    std::map<misc::vxstring, NamedTree> m_magazines;
    std::vector<Plugin> m_plugins;
    Sections m_sections;
};

template <class T>
misc::vxAutoPointer<T> vxRovanMachDef::GetObject(const misc::vxstring& name, const vxNameMap& names)
{
    const auto entry = names.find(name);
    if (entry == names.end())
        throw vxRovanMachDefException(vxRovanMachDefException::MessageParts{
            {GetUnknownObjectError(static_cast<const T*>(nullptr)), {}}, {0, u" (" + name + u")"}});
    const auto object = misc::DynamicPointerCast<T>(entry->second.position->GetValue());
    if (!object)
        throw misc::vxException(0, u"NMI");
    return object;
}

} // namespace rovan
