#include <rovan/machine/model/vxRovanMachDef.h>

#include <rovan/errors/vxRovanMachDefSemanticException.h>
#include <rovan/messages/vxRovanResource.h>

#include <misc/files/filesystem.h>
#include <misc/messages/codes.h>

#include <algorithm>
#include <ranges>

namespace rovan
{
namespace
{

/// Some callers tell errors apart by their class, and take this one for no error of a machine definition.
[[noreturn]] void ThrowAsPlainException(const misc::vxException& exception)
{
    misc::vxException plain(exception.GetErrorCode(), exception.GetMessage());
    plain.AddToHistory(exception.GetHistory());
    throw plain;
}

template <class Map>
auto FindOrThrow(Map& map, const misc::vxstring& name, std::uint32_t errorCode)
{
    const auto entry = map.find(name);
    if (entry == map.end())
        throw vxRovanMachDefSemanticException(errorCode, name);
    return entry;
}

} // namespace

vxRovanMachDef::vxRovanMachDef(Units units, bool listens) : vxMeasurable(units), m_listens(listens), m_mainTree(listens)
{
}

misc::vxAutoPointer<vxRovanMachDef> vxRovanMachDef::Clone(bool light) const
{
    const auto clone = misc::MakeAutoPointer<vxRovanMachDef>(GetUnits(), m_listens);
    clone->m_mainTree = m_mainTree.Clone(light);
    for (const auto& [name, magazine] : m_magazines)
        clone->m_magazines.emplace(name, magazine.Clone(light));
    clone->m_sections = m_sections;
    return clone;
}

void vxRovanMachDef::Scale(Units newUnits, const double& factor)
{
    const bool keepNumbers = factor == 1.0;
    ForEachObjectOfAllTrees([&](const Object& object) { object->SetUnits(newUnits, keepNumbers); });
    for (vxGenericPostDef& definition : m_sections.postDefinitions)
        definition.SetUnits(newUnits, keepNumbers);
}

void vxRovanMachDef::SetPreprocessorDefinitions(std::vector<vxPreprocessorRecord> definitions)
{
    m_sections.preprocessors = std::move(definitions);
}

void vxRovanMachDef::AddPreprocessorDefinition(const vxPreprocessorRecord& definition)
{
    m_sections.preprocessors.push_back(definition);
}

void vxRovanMachDef::CopyPreprocessorFiles(const misc::vxstring& folder) const
{
    constexpr unsigned int CantAccessFile = 62;
    for (const vxPreprocessorRecord& preprocessor : m_sections.preprocessors)
    {
        const misc::vxstring& source = preprocessor.fileName;
        const misc::vxstring target = folder + misc::vxFileName(source, false).GetFileName();
        if (!misc::IsSameFile(source, target) && !misc::CopyFile(source, target, false))
            Messages::DisplayWarning(Messages::GetMsg(u"ErrorMessages", CantAccessFile) + source);
    }
}

void vxRovanMachDef::SetPostDefinitions(std::vector<vxGenericPostDef> definitions)
{
    for (vxGenericPostDef& definition : definitions)
        definition.SetUnits(GetUnits());
    m_sections.postDefinitions = std::move(definitions);
}

void vxRovanMachDef::ClearListedObjects()
{
    for (const misc::vxstring& name : m_sections.objectsToClear)
        if (m_mainTree.Contains(name))
            RemoveDescendants(name);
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
    const bool hasLostNames =
        first.size() != firstSide.GetNames().size() || second.size() != secondSide.GetNames().size();
    if (hasLostNames && (first.empty() || second.empty()))
        return;
    m_sections.collisionGroups.insert_or_assign(name, group);
}

void vxRovanMachDef::RemoveCollisionGroup(const misc::vxstring& name)
{
    m_sections.collisionGroups.erase(FindOrThrow(m_sections.collisionGroups, name, codes::UnknownObject));
}

bool vxRovanMachDef::IsValidCollisionObject(const misc::vxstring& name) const
{
    if (m_mainTree.Contains(name))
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

void vxRovanMachDef::AddMagazineTree(const misc::vxstring& name)
{
    if (!m_magazines.try_emplace(name, m_listens).second)
        throw vxRovanMachDefSemanticException(codes::NameIsTaken, name);
}

void vxRovanMachDef::RemoveMagazineTree(const misc::vxstring& name)
{
    m_magazines.erase(FindOrThrow(m_magazines, name, codes::UnknownMagazine));
}

void vxRovanMachDef::RenameMagazineTree(const misc::vxstring& oldName, const misc::vxstring& newName)
{
    const auto entry = FindOrThrow(m_magazines, oldName, codes::UnknownMagazine);
    if (oldName == newName)
        return;
    NamedTree magazine = std::move(entry->second);
    m_magazines.erase(entry);
    m_magazines.insert_or_assign(newName, std::move(magazine));
}

void vxRovanMachDef::AddObject(const Object& object, const Object& parent, const misc::vxstring& treeName)
{
    if (!treeName.empty())
        m_magazines.try_emplace(treeName, m_listens);
    try
    {
        FindTree(treeName).AddObject(object, parent);
    }
    catch (const vxRovanMachDefSemanticException& exception)
    {
        if (exception.GetErrorCode() == codes::UnknownObject)
            ThrowAsPlainException(exception);
        throw;
    }
    for (const Plugin& plugin : std::vector(m_plugins))
        plugin->OnObjectAdded(object.Get(), parent.Get());
}

void vxRovanMachDef::AddObjectToMainTree(const Object& object, const Object& parent)
{
    m_mainTree.AddObject(object, parent);
}

void vxRovanMachDef::ImportTree(const mkdKinematicTree& tree, const Object& parent)
{
    const auto& root = tree.GetRoot();
    for (const auto* node = root.GetNext(root); node != nullptr; node = node->GetNext(root))
        AddObjectToMainTree(node->GetValue(), node->GetParent() == &root ? parent : node->GetParent()->GetValue());
}

void vxRovanMachDef::CopyMagazinesFrom(const vxRovanMachDef& other)
{
    for (const misc::vxstring& name : other.GetMagazineNames())
        for (const auto& [object, parent] : other.GetTreeTopDown(name))
            AddObject(object, parent, name);
}

void vxRovanMachDef::RemoveObject(const Object& object, const misc::vxstring& treeName)
{
    FindTree(treeName).RemoveObject(object->GetName(), [this](const Object& removed) { TellOfRemoval(removed); });
}

void vxRovanMachDef::RemoveDescendants(const misc::vxstring& name)
{
    m_mainTree.RemoveDescendants(name, [this](const Object& removed) { TellOfRemoval(removed); });
}

void vxRovanMachDef::TellOfRemoval(const Object& object) const
{
    for (const Plugin& plugin : std::vector(m_plugins))
        plugin->OnObjectRemoved(object.Get());
}

void vxRovanMachDef::RenameObjectEntry(const misc::vxstring& oldName, const misc::vxstring& newName,
                                       const misc::vxstring& treeName)
{
    FindTree(treeName).RenameEntry(oldName, newName);
}

std::vector<misc::vxstring> vxRovanMachDef::GetMagazineNames() const
{
    const auto names = std::views::keys(m_magazines);
    return {names.begin(), names.end()};
}

const NamedTree& vxRovanMachDef::FindTree(const misc::vxstring& treeName) const
{
    return treeName.empty() ? m_mainTree : FindOrThrow(m_magazines, treeName, codes::UnknownMagazine)->second;
}

NamedTree& vxRovanMachDef::FindTree(const misc::vxstring& treeName)
{
    return const_cast<NamedTree&>(std::as_const(*this).FindTree(treeName));
}

const mkdKinematicTree& vxRovanMachDef::GetTree(const misc::vxstring& treeName) const
{
    return FindTree(treeName).GetTree();
}

const vxNameMap& vxRovanMachDef::GetNameMap(const misc::vxstring& treeName) const
{
    return FindTree(treeName).GetNames();
}

bool vxRovanMachDef::ContainsObjectInTree(const misc::vxstring& name, const misc::vxstring& treeName) const
{
    return FindTree(treeName).Contains(name);
}

bool vxRovanMachDef::ContainsObject(const misc::vxstring& name) const
{
    return m_mainTree.Contains(name) || IsMagazineObject(name);
}

misc::vxstring vxRovanMachDef::FindOwnerName(const misc::vxstring& name) const
{
    if (m_mainTree.Contains(name))
        return {};
    for (const auto& [magazineName, magazine] : std::views::reverse(m_magazines))
        if (magazine.Contains(name))
            return magazineName;
    return {};
}

vxRovanMachDef::Position vxRovanMachDef::GetObjectNode(const misc::vxstring& name, const misc::vxstring& treeName) const
{
    return FindTree(treeName).GetPosition(name);
}

vxRovanMachDef::Object vxRovanMachDef::GetKinematicObject(const misc::vxstring& name,
                                                          const misc::vxstring& treeName) const
{
    return GetObjectNode(name, treeName)->GetValue();
}

std::vector<misc::vxstring> vxRovanMachDef::GetChildNames(const misc::vxstring& name,
                                                          const misc::vxstring& treeName) const
{
    const auto& node = name.empty() ? m_mainTree.GetTree().GetRoot() : *GetObjectNode(name, treeName);
    std::vector<misc::vxstring> names;
    for (const auto& child : node.GetChildren())
        names.push_back(child->GetValue()->GetName());
    return names;
}

misc::vxstring vxRovanMachDef::FindFirstOfType(Position branch, mkdObjectType type)
{
    for (const auto* node = &*branch; node != nullptr; node = node->GetNext(*branch))
        if (node->GetValue()->GetType() == type)
            return node->GetValue()->GetName();
    return {};
}

misc::vxstring vxRovanMachDef::GetWorkpieceName(const misc::vxstring& treeName) const
{
    for (const auto& [name, entry] : std::views::reverse(GetNameMap(treeName)))
        if (entry.type == mkdObjectType::WorkPiece)
            return name;
    return {};
}

vxRovanMachDef::Object vxRovanMachDef::FindBeside(Position position, mkdObjectType type)
{
    for (const auto& sibling : position->GetParent()->GetChildren())
        if (sibling->GetValue()->GetType() == type)
            return sibling->GetValue();
    return {};
}

vxRovanMachDef::Object vxRovanMachDef::GetStock(const misc::vxstring& name, const misc::vxstring& treeName) const
{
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

void vxRovanMachDef::ForEachObject(const std::function<void(const Object&)>& function, mkdObjectTypes types,
                                   const misc::vxstring& treeName) const
{
    std::vector<Object> objects;
    for (const auto& [name, entry] : GetNameMap(treeName))
        if (types.Contains(entry.type))
            objects.push_back(entry.position->GetValue());
    std::ranges::for_each(objects, function);
}

void vxRovanMachDef::ForEachObjectOfAllTrees(const std::function<void(const Object&)>& function) const
{
    ForEachObject(function);
    for (const misc::vxstring& name : GetMagazineNames())
        ForEachObject(function, mkdObjectTypes::All(), name);
}

std::vector<vxRovanMachDef::Placed> vxRovanMachDef::GetMainTreeTopDown() const
{
    return m_mainTree.GetTopDown(mkdObjectType::MountAdapter);
}

std::vector<vxRovanMachDef::Placed> vxRovanMachDef::GetTreeTopDown(const misc::vxstring& treeName) const
{
    std::vector<Placed> objects;
    const auto& root = GetTree(treeName).GetRoot();
    for (const auto* node = root.GetNext(root); node != nullptr; node = node->GetNext(root))
        objects.push_back({node->GetValue(), node->GetParent()->GetValue()});
    return objects;
}

} // namespace rovan
