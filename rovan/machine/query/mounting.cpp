/*
 * Hangs the objects of magazine trees below an object of the main tree, either in place of what
 * stood there or beside it.
 */
#include <rovan/machine/query/mounting.h>

#include <set>

namespace rovan::vxRovanMachDefHelper
{

void MountSubDefinition(vxRovanMachDef& definition, const misc::vxstring& objectName,
                        const misc::vxstring& magazineName)
{
    if (!definition.ContainsObjectInTree(objectName, {}))
        return;
    static_cast<void>(definition.GetTree(magazineName)); // else the old one would go for nothing
    definition.MakeRoom(objectName);
    AddSubDefinition(definition, objectName, magazineName);
}

void MountSubDefinitions(vxRovanMachDef& definition,
                         std::span<const std::pair<misc::vxstring, misc::vxstring>> magazines)
{
    // Only the first magazine for an object clears its place. With (A, m1) and (A, m2), m1
    // replaces what stood on A and m2 joins it; a second clearing would remove m1 again.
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
    // Goes top down, so that a parent is in the main tree before its children. Objects without a
    // parent go onto the carrier.
    for (const auto& [object, parent] : definition.GetTreeTopDown(magazineName))
        definition.AddObject(object, parent ? parent : carrier);
}

} // namespace rovan::vxRovanMachDefHelper
