#include <rovan/machine/query/mounting.h>

#include <rovan/machine/model/mountedobjects.h>

namespace rovan::vxRovanMachDefHelper
{

void MountSubDefinition(vxRovanMachDef& definition, const misc::vxstring& objectName,
                        const misc::vxstring& magazineName)
{
    if (!definition.ContainsObjectInTree(objectName, {}))
        return;
    const std::vector<vxRovanMachDef::Placed> mounted = definition.GetTreeTopDown(magazineName);
    for (const vxRovanMachDef::Object& object : GetMountedObjects(definition, objectName))
        definition.RemoveObject(object);
    const vxRovanMachDef::Object carrier = definition.GetKinematicObject(objectName);
    for (const auto& [object, parent] : mounted)
        definition.AddObject(object, parent ? parent : carrier);
}

} // namespace rovan::vxRovanMachDefHelper
