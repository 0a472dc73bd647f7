/*
 * Resolves the names in the machine's collision groups to objects and prepares the bodies for
 * their meshes. The names from both sides of each group are gathered in a set, so an object that
 * several groups mean gives its mesh once. The meshes are then handed over in a single call, and
 * the caller keeps the result alive by holding the returned pointers.
 */
#include <rovan/shell/collision/checkedobjects.h>

#include <rovan/machine/model/mkdPolygonalGeometry.h>
#include <rovan/machine/model/mountedobjects.h>
#include <rovan/machine/query/walks.h>

#include <set>

namespace shell
{

std::vector<misc::vxstring> GetMeantObjects(const rovan::vxRovanMachDef& machine, const misc::vxstring& name)
{
    // A name that the tree doesn't hold comes back as it is; PrepareCheckedShapes passes over it
    // later unless the object map knows it.
    if (!machine.ContainsObjectInTree(name, {}))
        return {name};
    std::vector<misc::vxstring> meant;
    for (const auto& object : rovan::GetMountedObjects(machine, name))
    {
        meant.push_back(object->GetName());
        for (const auto& carried :
             rovan::vxRovanMachDefHelper::CollectSubtree(*machine.GetObjectNode(object->GetName())))
            meant.push_back(carried->GetName());
    }
    return meant.empty() ? std::vector{name} : meant;
}

std::vector<std::shared_ptr<const collision::Body>> PrepareCheckedShapes(const Core& core)
{
    const rovan::vxRovanMachDef& machine = *core.machine.GetMachineDefinition();
    std::set<misc::vxstring> names;
    for (const auto& [groupName, group] : machine.GetCollisionGroups())
        for (const auto* const side : {&group.firstSide, &group.secondSide})
            for (const misc::vxstring& name : side->GetNames())
                for (const misc::vxstring& meant : GetMeantObjects(machine, name))
                    names.insert(meant);

    std::vector<cadcam::vxTMesh<float>> meshes;
    for (const misc::vxstring& name : names)
    {
        const auto found = core.processor.GetObjectMap().find(name);
        if (found == core.processor.GetObjectMap().end() || found->second.type == rovan::mkdObjectType::HeldTool)
            continue; // other meshes are made of tools
        // The cast gives null for whatever isn't polygonal, which is then passed over like a part
        // without a mesh.
        const auto* const part =
            dynamic_cast<const rovan::mkdPolygonalGeometry*>(found->second.position->GetValue().Get());
        if (part != nullptr && part->GetMesh())
            meshes.push_back(*part->GetMesh());
    }
    return collision::GetSharedBodies(meshes);
}

} // namespace shell
