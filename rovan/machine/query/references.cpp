/*
 * Keeps references by name in step with the objects they mean: the partner names of wire heads,
 * the sides of collision groups and the list of objects to clear.
 */
#include <rovan/machine/query/references.h>

#include <rovan/machine/model/mkdWireEDMHead.h>

#include <algorithm>

namespace rovan::vxRovanMachDefHelper
{
namespace
{

/// Calls the function with each head that guides the end of a wire.
template <class Function>
void ForEachWireHead(const vxRovanMachDef& definition, const misc::vxstring& treeName, Function function)
{
    // The filter by kind belongs to the cast, which throws std::bad_cast for an object of another
    // class. Although the definition is const, the heads it hands out can be changed.
    definition.ForEachObject([&](const vxRovanMachDef::Object& object)
                             { function(dynamic_cast<mkdWireEDMHead&>(*object)); },
                             mkdObjectType::WireEDMHead,
                             treeName);
}

} // namespace

void RenameReferences(vxRovanMachDef& definition, const misc::vxstring& oldName, const misc::vxstring& newName,
                      const misc::vxstring& treeName)
{
    ForEachWireHead(definition,
                    treeName,
                    [&](mkdWireEDMHead& head)
                    {
                        if (head.GetAssociatedHeadName() == oldName)
                            head.SetAssociatedHeadName(newName);
                    });
    if (!treeName.empty())
        return; // all else refers to the main tree

    // The groups, like the mount points below, are changed in a copy; the definition has the new
    // names only once the copy is set.
    vxRovanMachDef::CollisionGroups pairs = definition.GetCollisionGroups();
    for (auto& [name, pair] : pairs)
    {
        pair.firstSide.RenameName(oldName, newName);
        pair.secondSide.RenameName(oldName, newName);
    }
    definition.SetCollisionGroups(std::move(pairs));

    std::vector<misc::vxstring> mountPoints = definition.GetObjectsToClear();
    std::ranges::replace(mountPoints, oldName, newName);
    definition.SetObjectsToClear(std::move(mountPoints));
}

void ClearDanglingWireTools(const vxRovanMachDef& definition)
{
    // The empty tree name means the main tree, both for the heads visited and for the names looked
    // up. A partner that exists only in a magazine therefore counts as gone.
    ForEachWireHead(definition,
                    {},
                    [&](mkdWireEDMHead& head)
                    {
                        if (!definition.ContainsObjectInTree(head.GetAssociatedHeadName(), {}))
                            head.SetAssociatedHeadName({});
                    });
}

} // namespace rovan::vxRovanMachDefHelper
