#include <rovan/verification/plugin/targetgroups.h>

#include <rovan/machine/query/walks.h>
#include <rovan/messages/applicationlog.h>

#include <algorithm>
#include <set>

namespace rovan
{
namespace
{

using Object = TargetGroup::Object;
using Names = std::set<misc::vxstring>;

/// What the operations put onto the machine, and where.
struct MountedParts
{
    Names magazines;
    Names mountPoints;
};

MountedParts CollectMountedParts(const opCollection::vxRovanOperationListImpl& programme)
{
    MountedParts parts;
    for (const auto& operation : programme.GetOperations())
        for (const vxRovanOperationDefines::Mounting& mounting : operation->mountings)
        {
            parts.magazines.insert(mounting.object);
            parts.mountPoints.insert(mounting.mountPoint);
        }
    return parts;
}

/// What is mounted now belongs to its magazine.
bool IsMounted(const vxRovanMachDef& machine, const misc::vxstring& workpiece, const Names& mountPoints)
{
    const auto carriers = vxRovanMachDefHelper::GetAncestors(machine.GetNameMap(), workpiece);
    return mountPoints.contains(workpiece) ||
           std::ranges::any_of(carriers,
                               [&](const Object& carrier) { return mountPoints.contains(carrier->GetName()); });
}

/// Null, and a line in the log, when something is missing.
std::shared_ptr<TargetGroup> MakeGroup(const vxRovanMachDef& machine, const misc::vxstring& magazine,
                                       const Object& workpiece)
{
    const auto group = std::make_shared<TargetGroup>();
    group->magazine = magazine;
    group->workpiece = workpiece;
    group->stock = misc::DynamicPointerCast<mkdStockGeometry>(machine.GetStock(workpiece->GetName(), magazine));
    if (group->stock)
        group->initialStock =
            misc::DynamicPointerCast<mkdPolygonalGeometry>(machine.GetInitialStock(group->stock->GetName(), magazine));
    if (group->initialStock)
        return group;
    WriteToLog(u"No stock is cut, since this workpiece has " +
               misc::vxstring(group->stock ? u"no initial stock: " : u"no stock: ") + workpiece->GetName());
    return nullptr;
}

void ShapeInitialStock(VerifiedSimulation& simulation, const TargetGroup& group)
{
    const auto& shape = group.initialStock->GetMesh();
    if ((!shape || shape->GetNumberOfTriangles() == 0) && group.stock->GetMesh())
        simulation.SetMesh(group.initialStock, misc::MakeAutoPointer<cadcam::vxTMesh<float>>(*group.stock->GetMesh()));
}

} // namespace

TargetGroups FindTargetGroups(VerifiedSimulation& simulation)
{
    const vxRovanMachDef& machine = simulation.GetMachineDefinition();
    MountedParts mounted = CollectMountedParts(*simulation.GetProgramme());
    std::erase_if(mounted.magazines, [&](const misc::vxstring& name) { return !machine.HasMagazineTree(name); });
    mounted.magazines.insert(misc::vxstring()); // the machine's own come first

    TargetGroups groups;
    for (const misc::vxstring& magazine : mounted.magazines)
        machine.ForEachObject(
            [&](const Object& workpiece)
            {
                if (!magazine.empty() || !IsMounted(machine, workpiece->GetName(), mounted.mountPoints))
                    groups.push_back(MakeGroup(machine, magazine, workpiece));
            },
            mkdObjectType::WorkPiece,
            magazine);
    if (std::ranges::find(groups, nullptr) != groups.end())
        return {};
    for (const auto& group : groups)
        ShapeInitialStock(simulation, *group);
    return groups;
}

} // namespace rovan
