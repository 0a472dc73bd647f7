/*
 * Keeps the main tree, the magazine trees by name, and a list of the machine's own objects that
 * had to make room for others. An empty tree name means the main tree; FindTree makes that choice
 * for most methods, and NamedTree does the work in it. A mounted object is one and the same in its
 * magazine and in the main tree, which is how IsInMagazine recognises it and what cloning keeps
 * up. MakeRoom moves objects to the list and ReturnReplaced puts them back. AddObject,
 * RemoveObject and RemoveDescendants tell the plug-ins once the tree has changed.
 */
#include <rovan/machine/model/MachineTrees.h>

#include <rovan/machine/model/mkdFixture.h>
#include <rovan/machine/model/mkdHeldTool.h>
#include <rovan/machine/model/mkdInitialStock.h>
#include <rovan/machine/model/mkdMountAdapter.h>
#include <rovan/machine/model/mkdRevolvingSet.h>
#include <rovan/machine/model/mkdRotationalAxis.h>
#include <rovan/machine/model/mkdStockGeometry.h>
#include <rovan/machine/model/mkdTailStock.h>
#include <rovan/machine/model/mkdToolpathGeometry.h>
#include <rovan/machine/model/mkdTranslationalAxis.h>
#include <rovan/machine/model/mkdWireEDMHead.h>
#include <rovan/machine/model/mkdWorkPiece.h>
#include <rovan/machine/model/vxMachineKinematicsProcessorPlugin.h>

#include <misc/messages/codes.h>

#include <algorithm>
#include <ranges>
#include <utility>

namespace rovan
{
namespace
{

/// The error for an unknown name says what was looked for.
std::uint32_t GetUnknownObjectError(const std::type_info& kind)
{
    // Kinds are compared exactly, without regard to inheritance, so a derived class needs a row of
    // its own even where its error is that of its base. A kind without a row gives UnknownObject.
    const struct
    {
        const std::type_info& kind;
        std::uint32_t error;
    } errors[] = {{typeid(mkdAxis), codes::AxisNameNotFound},
                  {typeid(mkdTranslationalAxis), codes::AxisNameNotFound},
                  {typeid(mkdRotationalAxis), codes::NoRotationalAxis},
                  {typeid(mkdCoordinateTransform), codes::NoCoordinateTransform},
                  {typeid(mkdMountAdapter), codes::NoCoordinateTransform},
                  {typeid(mkdRevolvingSet), codes::NoCoordinateTransform},
                  {typeid(mkdGeometry), codes::NoGeometry},
                  {typeid(mkdToolpathGeometry), codes::NoToolpathGeometry},
                  {typeid(mkdPolygonalGeometry), codes::NoPolygonalGeometry},
                  {typeid(mkdDynamicGeometry), codes::NoPolygonalGeometry},
                  {typeid(mkdInitialStock), codes::NoPolygonalGeometry},
                  {typeid(mkdTailStock), codes::NoPolygonalGeometry},
                  {typeid(mkdWireEDMHead), codes::NoPolygonalGeometry},
                  {typeid(mkdFixture), codes::NoFixture},
                  {typeid(mkdWorkPiece), codes::NoWorkpiece},
                  {typeid(mkdStockGeometry), codes::NoStockGeometry},
                  {typeid(mkdHeldTool), codes::ToolNotFound}};
    const auto* const entry = std::ranges::find_if(errors, [&](const auto& row) { return row.kind == kind; });
    return entry != std::end(errors) ? entry->error : codes::UnknownObject;
}

/// Some callers tell errors apart by their class, and take this one for no error of a machine definition.
[[noreturn]] void ThrowAsPlainException(const misc::vxException& exception)
{
    // Code, message and history are carried over; just the class changes, so handlers for the
    // semantic exception no longer catch it.
    misc::vxException plain(exception.GetErrorCode(), exception.GetMessage());
    plain.AddToHistory(exception.GetHistory());
    throw plain;
}

} // namespace

/// What is mounted stands in two trees, and so does its copy. That tells it from what belongs to the machine.
void MachineTrees::CloneObjects(const MachineTrees& other, bool light)
{
    // Leads from an original to its copy, so that a mounted object is cloned once and its copy is
    // put in both trees.
    std::map<const mkdKinematicObject*, Object> copies;
    m_magazines.clear();
    for (const auto& [name, magazine] : other.m_magazines)
    {
        const NamedTree& clone = m_magazines.emplace(name, magazine.Clone(light)).first->second;
        // Pointers are compared as well as names, because the main tree may hold a different
        // object of the same name. If T stands in both trees as one object, the copy from the
        // magazine's clone is noted for the main tree.
        for (const auto& [object, entry] : magazine.GetNames())
            if (other.m_mainTree.Contains(object) &&
                other.m_mainTree.GetPosition(object)->GetValue() == entry.position->GetValue())
                copies.emplace(entry.position->GetValue().Get(), clone.GetPosition(object)->GetValue());
    }
    // With nothing mounted, no copy has to be shared, and the main tree can be cloned in one go.
    if (copies.empty())
    {
        m_mainTree = other.m_mainTree.Clone(light);
        return CloneReplaced(other, light);
    }

    NamedTree mainTree(m_listens);
    // Relies on parents being listed before their children. Otherwise the lookup of the parent's
    // copy would yield an empty pointer, and the object would be added as if it stood at the top.
    for (const auto& [object, parent] : NamedTree::ListBelow(other.m_mainTree.GetTree().GetRoot(), nullptr))
    {
        // Creates an empty entry for what isn't mounted, which is then filled with a clone. The
        // reference stays valid while more entries are added, as std::map doesn't move them.
        Object& copy = copies[object.Get()];
        if (!copy)
            copy = object->Clone(light);
        mainTree.AddObject(copy, parent ? copies[parent.Get()] : Object());
    }
    m_mainTree = std::move(mainTree);
    // Has to come after the new main tree is in place, because carriers are looked up there by
    // name.
    CloneReplaced(other, light);
}

void MachineTrees::CloneReplaced(const MachineTrees& other, bool light)
{
    m_replaced.clear();
    std::map<const mkdKinematicObject*, Object> copies;
    for (const auto& [object, parent] : other.m_replaced)
    {
        // The carrier may itself have been replaced. If A stood on axis X and B on A, then A finds
        // the new X in the main tree, and B finds the copy of A made in an earlier round.
        const auto carrier = copies.find(parent.Get());
        m_replaced.push_back(
            {object->Clone(light),
             carrier != copies.end() ? carrier->second : m_mainTree.GetPosition(parent->GetName())->GetValue()});
        copies.emplace(object.Get(), m_replaced.back().object);
    }
}

bool MachineTrees::IsInMagazine(const Object& object) const
{
    return std::ranges::any_of(m_magazines,
                               [&](const auto& magazine)
                               {
                                   const vxNameMap& names = magazine.second.GetNames();
                                   const auto found = names.find(object->GetName());
                                   // An equal name isn't enough, since an object of the machine
                                   // may be called like one in a magazine.
                                   return found != names.end() && found->second.position->GetValue() == object;
                               });
}

const NamedTree& MachineTrees::FindTree(const misc::vxstring& treeName) const
{
    if (treeName.empty())
        return m_mainTree;
    const auto magazine = m_magazines.find(treeName);
    if (magazine == m_magazines.end())
        throw vxRovanMachDefSemanticException(codes::UnknownMagazine, treeName);
    return magazine->second;
}

NamedTree& MachineTrees::FindTree(const misc::vxstring& treeName)
{
    // Takes away just the const that std::as_const has added; the object itself isn't const in
    // this overload.
    return const_cast<NamedTree&>(std::as_const(*this).FindTree(treeName));
}

const mkdKinematicTree& MachineTrees::GetTree(const misc::vxstring& treeName) const
{
    return FindTree(treeName).GetTree();
}

const vxNameMap& MachineTrees::GetNameMap(const misc::vxstring& treeName) const
{
    return FindTree(treeName).GetNames();
}

std::vector<misc::vxstring> MachineTrees::GetMagazineNames() const
{
    const auto names = std::views::keys(m_magazines);
    return {names.begin(), names.end()};
}

void MachineTrees::AddMagazineTree(const misc::vxstring& name)
{
    // When the name exists, try_emplace leaves the old tree as it is, and the error is thrown
    // without any change.
    if (!m_magazines.try_emplace(name, m_listens).second)
        throw vxRovanMachDefSemanticException(codes::NameIsTaken, name);
}

void MachineTrees::RemoveMagazineTree(const misc::vxstring& name)
{
    if (m_magazines.erase(name) == 0)
        throw vxRovanMachDefSemanticException(codes::UnknownMagazine, name);
}

void MachineTrees::RenameMagazineTree(const misc::vxstring& oldName, const misc::vxstring& newName)
{
    // Moves the map's node, so the tree isn't copied and its positions stay valid. A magazine that
    // has the new name already is replaced: without the erase, insert would keep that one and drop
    // the renamed. As the node is taken out first, a renaming to the same name loses nothing.
    auto magazine = m_magazines.extract(oldName);
    if (!magazine)
        throw vxRovanMachDefSemanticException(codes::UnknownMagazine, oldName);
    magazine.key() = newName;
    m_magazines.erase(newName);
    m_magazines.insert(std::move(magazine));
}

void MachineTrees::AddObject(const Object& object, const Object& parent, const misc::vxstring& treeName)
{
    // Makes the magazine if there is none of that name, so FindTree below doesn't throw for it.
    if (!treeName.empty())
        m_magazines.try_emplace(treeName, m_listens);
    try
    {
        FindTree(treeName).AddObject(object, parent);
    }
    catch (const vxRovanMachDefSemanticException& exception)
    {
        // Errors with other codes go on with their own class.
        if (exception.GetErrorCode() == codes::UnknownObject)
            ThrowAsPlainException(exception);
        throw;
    }
    // Reached only when the tree has taken the object, so plug-ins don't hear of an addition that
    // failed.
    TellOfAddition(object, parent);
}

// Unlike AddObject, this neither tells the plug-ins nor changes the class of an error.
void MachineTrees::AddObjectToMainTree(const Object& object, const Object& parent)
{
    m_mainTree.AddObject(object, parent);
}

void MachineTrees::RemoveObject(const Object& object, const misc::vxstring& treeName)
{
    NamedTree& tree = FindTree(treeName);
    // The tree hands back what it has removed, so the objects can still be named to the plug-ins
    // after they have left it.
    TellOfRemoval(tree.RemoveObject(tree.GetPosition(object)));
}

void MachineTrees::RemoveDescendants(const misc::vxstring& name)
{
    TellOfRemoval(m_mainTree.RemoveDescendants(m_mainTree.GetPosition(name)));
}

void MachineTrees::MakeRoom(const misc::vxstring& name)
{
    const Position place = m_mainTree.GetPosition(name);
    // Listed before the removal, which would leave nothing to list. Mounted objects are then
    // struck off, because they still stand in their magazines and needn't be put back.
    std::vector<Placed> own = NamedTree::ListBelow(*place, place->GetValue());
    std::erase_if(own, [this](const Placed& placed) { return IsInMagazine(placed.object); });
    // If the list holds B, which stood on A, and now A has to go, it becomes A, B. ReturnReplaced
    // can then add A before B needs it.
    m_replaced.insert(m_replaced.begin(), own.begin(), own.end()); // they may carry what had to go before
    RemoveDescendants(name);
}

std::vector<MachineTrees::Placed> MachineTrees::ReturnReplaced()
{
    // The list is emptied first, so HasReplaced is already false for plug-ins that AddObject calls
    // in the loop.
    const std::vector<Placed> returned = std::exchange(m_replaced, {});
    for (const auto& [object, parent] : returned)
        AddObject(object, parent);
    return returned;
}

bool MachineTrees::HasReplaced(const misc::vxstring& name) const
{
    return std::ranges::any_of(m_replaced, [&](const Placed& placed) { return placed.object->GetName() == name; });
}

/// Takes pointers of its own: the caller's may lie within a tree, which a plug-in may edit.
void MachineTrees::TellOfAddition(Object object, Object parent) const
{
    for (const Plugin& plugin : std::vector(m_plugins))
        plugin->OnObjectAdded(object.Get(), parent.Get());
}

void MachineTrees::TellOfRemoval(const std::vector<Object>& objects) const
{
    // A copy, so that a plug-in may change m_plugins during a call without upsetting the loops.
    // All plug-ins hear of one object before the next one's turn.
    const std::vector<Plugin> plugins = m_plugins;
    for (const Object& object : objects)
        for (const Plugin& plugin : plugins)
            plugin->OnObjectRemoved(object.Get());
}

void MachineTrees::RenameObjectEntry(const misc::vxstring& oldName, const misc::vxstring& newName,
                                     const misc::vxstring& treeName)
{
    // Changes the entry of this one tree. A mounted object has an entry in its magazine and one in
    // the main tree, and each takes a call of its own.
    FindTree(treeName).RenameEntry(oldName, newName);
}

bool MachineTrees::ContainsObjectInTree(const misc::vxstring& name, const misc::vxstring& treeName) const
{
    return FindTree(treeName).Contains(name);
}

bool MachineTrees::ContainsObject(const misc::vxstring& name) const
{
    return m_mainTree.Contains(name) || IsMagazineObject(name);
}

misc::vxstring MachineTrees::FindOwnerName(const misc::vxstring& name) const
{
    // The main tree goes first, so a mounted object counts as the machine's own. An unknown name
    // gives an empty result as well; ContainsObject tells the two apart.
    if (m_mainTree.Contains(name))
        return {};
    // Goes from the last name to the first: if magazines A and B both hold T, the answer is B.
    for (const auto& [magazineName, magazine] : std::views::reverse(m_magazines))
        if (magazine.Contains(name))
            return magazineName;
    return {};
}

MachineTrees::Position MachineTrees::GetObjectNode(const misc::vxstring& name, const misc::vxstring& treeName) const
{
    return FindTree(treeName).GetPosition(name);
}

MachineTrees::Object MachineTrees::GetKinematicObject(const misc::vxstring& name, const misc::vxstring& treeName) const
{
    return GetObjectNode(name, treeName)->GetValue();
}

std::vector<misc::vxstring> MachineTrees::GetChildNames(const misc::vxstring& name,
                                                        const misc::vxstring& treeName) const
{
    // An empty name means the top of the main tree, whatever treeName says. Just the direct
    // children are listed.
    const auto& node = name.empty() ? m_mainTree.GetTree().GetRoot() : *GetObjectNode(name, treeName);
    std::vector<misc::vxstring> names;
    for (const auto& child : node.GetChildren())
        names.push_back(child->GetValue()->GetName());
    return names;
}

misc::vxstring MachineTrees::FindFirstOfType(Position branch, mkdObjectType type)
{
    // Begins with the branch's own object, which is therefore the result if it has the type.
    // GetNext is given the branch so that the walk ends with it.
    for (const auto* node = &*branch; node != nullptr; node = node->GetNext(*branch))
        if (node->GetValue()->GetType() == type)
            return node->GetValue()->GetName();
    return {};
}

std::vector<MachineTrees::Object> MachineTrees::ListObjects(mkdObjectTypes types, const misc::vxstring& treeName) const
{
    std::vector<Object> objects;
    // Follows the name map and not the tree, so a child may come before its parent; GetTreeTopDown
    // is for callers that need parents first.
    for (const auto& [name, entry] : GetNameMap(treeName))
        if (types.Contains(entry.type))
            objects.push_back(entry.position->GetValue());
    return objects;
}

std::vector<MachineTrees::Placed> MachineTrees::GetMainTreeTopDown(mkdObjectTypes closedTypes) const
{
    return m_mainTree.GetTopDown(closedTypes);
}

std::vector<MachineTrees::Placed> MachineTrees::GetTreeTopDown(const misc::vxstring& treeName) const
{
    // Objects at the top are listed with the null given here as their parent.
    return NamedTree::ListBelow(GetTree(treeName).GetRoot(), nullptr);
}

// The kind merely selects the error for an unknown name; whether the object found is of that kind
// isn't checked. The result refers to a pointer within the tree, so it has to be copied before the
// tree is changed.
const MachineTrees::Object& MachineTrees::FindObject(const misc::vxstring& name, const vxNameMap& names,
                                                     const std::type_info& kind)
{
    const auto entry = names.find(name);
    if (entry == names.end())
    {
        vxRovanMachDefException error(GetUnknownObjectError(kind));
        error.AddToHistory({{0, name}});
        throw error;
    }
    return entry->second.position->GetValue();
}

} // namespace rovan
