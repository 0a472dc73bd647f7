/*
 * Collects sentences for the user about shapes that are missing on one side, the machine's or the
 * job's. One search takes the meshes that the job brings and keeps the names that the machine
 * doesn't know. The other takes the names in the collision groups and keeps the fixtures that have
 * neither a file nor triangles. Both gather names in sets, so a part is reported once per search
 * however many operations mention it.
 */
#include <rovan/shell/material/missingparts.h>

#include <rovan/machine/model/mkdPolygonalGeometry.h>

#include <set>

namespace shell
{
namespace
{

using rovan::vxRovanMachDef;
using PartNames = std::set<misc::vxstring>;

/// What has no shape may be there for other machines.
PartNames FindUnknownParts(const Core& core, const vxRovanMachDef& machine)
{
    PartNames names;
    const auto look = [&](const vxRovanSimulation::NamedMeshes& meshes)
    {
        for (const auto& [name, mesh] : meshes)
            if (mesh && mesh->GetNumberOfTriangles() > 0 && !machine.ContainsObject(name) && !machine.HasReplaced(name))
                names.insert(name);
    };
    const auto& [workpieces, stocks, fixtures] = core.machine.GetLeftOutParts();
    look(workpieces);
    look(stocks);
    look(fixtures);
    for (const auto& operation : core.programme->operations->GetOperations())
        look(operation->meshReplacements);
    return names;
}

/// They may come without a file, and get their meshes from the host.
PartNames FindFixturesWithoutMesh(const Core& core, const vxRovanMachDef& machine)
{
    // Starts with the names on both sides of the collision groups and takes away those for which
    // some operation brings a replacement. A replacement in one operation is enough.
    PartNames names;
    for (const auto& [id, group] : machine.GetCollisionGroups())
        for (const auto* const side : {&group.firstSide, &group.secondSide})
            names.insert(side->GetNames().begin(), side->GetNames().end());
    for (const auto& operation : core.programme->operations->GetOperations())
        for (const auto& [name, mesh] : operation->meshReplacements)
            names.erase(name);
    // Other kinds of objects, and names that the machine doesn't have, are fine here, since this
    // search is about fixtures alone.
    const auto isFine = [&](const misc::vxstring& name)
    {
        const auto entry = machine.GetNameMap().find(name);
        if (entry == machine.GetNameMap().end() || entry->second.type != rovan::mkdObjectType::Fixture)
            return true;
        const auto fixture = vxRovanMachDef::GetObject<rovan::mkdPolygonalGeometry>(name, machine.GetNameMap());
        return !fixture->GetGeometryFileName().empty() || fixture->GetMesh()->GetNumberOfTriangles() != 0;
    };
    std::erase_if(names, isFine);
    return names;
}

} // namespace

std::vector<misc::vxstring> DescribeMissingParts(const Core& core)
{
    std::vector<misc::vxstring> texts;
    const auto& machine = core.machine.GetMachineDefinition();
    if (!machine)
        return texts;
    for (const misc::vxstring& name : FindUnknownParts(core, *machine))
        texts.push_back(u"The job brings a mesh for \"" + name + u"\", but the machine has no such object.");
    // Without operations the job had no chance yet to bring meshes, so fixtures that wait for one
    // would be reported too early. Unknown parts are still named above.
    if (core.programme->operations->Empty())
        return texts;
    for (const misc::vxstring& name : FindFixturesWithoutMesh(core, *machine))
        texts.push_back(u"No mesh for \"" + name + u"\": neither the machine's file nor the job brings one.");
    return texts;
}

} // namespace shell
