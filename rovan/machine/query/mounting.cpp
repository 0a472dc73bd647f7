#include <rovan/machine/query/mounting.h>

namespace rovan::vxRovanMachDefHelper
{

void MountSubDefinition(vxRovanMachDef& definition, const misc::vxstring& objectName,
                        const misc::vxstring& magazineName)
{
    if (!definition.ContainsObjectInTree(objectName, {}))
        return;
    const std::vector<vxRovanMachDef::Placed> mounted = definition.GetTreeTopDown(magazineName);
    definition.RemoveDescendants(objectName);
    const vxRovanMachDef::Object carrier = definition.GetKinematicObject(objectName);
    for (const auto& [object, parent] : mounted)
        definition.AddObject(object, parent ? parent : carrier);
}

} // namespace rovan::vxRovanMachDefHelper
