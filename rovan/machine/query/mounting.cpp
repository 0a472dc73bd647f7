#include <rovan/machine/query/mounting.h>

#include <rovan/machine/model/mountedobjects.h>
#include <rovan/machine/query/names.h>

#include <algorithm>

namespace rovan::vxRovanMachDefHelper
{

void MountSubDefinition(vxRovanMachDef& definition, const misc::vxstring& objectName,
                        const misc::vxstring& magazineName)
{
    if (!definition.ContainsObjectInTree(objectName, {}))
        return;
    static_cast<void>(definition.GetTree(magazineName)); // else the old one would go for nothing
    for (const vxRovanMachDef::Object& object : GetMountedObjects(definition, objectName))
        definition.RemoveObject(object);
    AddSubDefinition(definition, objectName, magazineName);
}

void MountSubDefinitions(vxRovanMachDef& definition,
                         std::span<const std::pair<misc::vxstring, misc::vxstring>> magazines)
{
    std::set<misc::vxstring> cleared;
    for (const auto& [objectName, magazineName] : magazines)
        if (cleared.insert(objectName).second)
            MountSubDefinition(definition, objectName, magazineName);
        else if (definition.ContainsObjectInTree(objectName, {}))
            AddSubDefinition(definition, objectName, magazineName);
}

void AddSubDefinition(vxRovanMachDef& definition, const misc::vxstring& objectName, const misc::vxstring& magazineName)
{
    const vxRovanMachDef::Object carrier = definition.GetKinematicObject(objectName);
    for (const auto& [object, parent] : definition.GetTreeTopDown(magazineName))
        definition.AddObject(object, parent ? parent : carrier);
}

std::set<misc::vxstring> FindReplacedParts(const vxRovanMachDef& definition,
                                           const std::set<std::pair<misc::vxstring, misc::vxstring>>& magazines)
{
    constexpr mkdObjectTypes cutKinds = mkdObjectType::WorkPiece | mkdObjectType::StockGeometry;
    const std::vector<misc::vxstring> all = definition.GetMagazineNames();
    std::set<misc::vxstring> replaced;
    for (const auto& [objectName, magazineName] : magazines)
        if (definition.ContainsObjectInTree(objectName, {}) && definition.HasMagazineTree(magazineName) &&
            !CollectNamesOfKind(definition.GetNameMap(magazineName), cutKinds).empty())
            for (const auto& child : definition.GetObjectNode(objectName)->GetChildren())
            {
                const misc::vxstring& name = child->GetValue()->GetName();
                const auto isIn = [&](const misc::vxstring& magazine)
                { return definition.ContainsObjectInTree(name, magazine); };
                if ((cutKinds | mkdObjectType::InitialStock).Contains(child->GetValue()->GetType()) &&
                    std::ranges::none_of(all, isIn))
                    replaced.insert(name);
            }
    return replaced;
}

} // namespace rovan::vxRovanMachDefHelper
