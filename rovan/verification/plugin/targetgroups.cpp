/*
 * Builds the list of what can be cut: a group for a workpiece with its stock, or for a stock that
 * stands alone. FindTargetGroups collects the magazines that the programme mounts, walks the
 * machine's own tree and then those of the magazines, and has MakeGroup put the groups together.
 * Once the walks are over, ShapeInitialStock gives meshes to initial stocks that lack them. The
 * two filters in the walk keep a part from being listed twice.
 */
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

/// The magazines that the operations put onto the machine, each after its mount point.
using MountedMagazines = std::set<std::pair<misc::vxstring, misc::vxstring>>;

/// What there may be to be cut, with or without the finished part.
constexpr mkdObjectTypes CutKinds = mkdObjectType::WorkPiece | mkdObjectType::StockGeometry;

// Being a set, it counts a magazine once that several operations mount at the same point.
MountedMagazines CollectMountedMagazines(const VerifiedSimulation& simulation)
{
    MountedMagazines magazines;
    for (const auto& operation : simulation.GetProgramme()->GetOperations())
        for (const vxRovanOperationDefines::Mounting& mounting : operation->mountings)
            if (simulation.GetMachineDefinition().HasMagazineTree(mounting.object))
                magazines.emplace(mounting.mountPoint, mounting.object);
    return magazines;
}

bool StandsBesideWorkpiece(const vxRovanMachDef& machine, const misc::vxstring& magazine, const Object& stock)
{
    return std::ranges::any_of(vxRovanMachDefHelper::GetSiblings(machine, stock->GetName(), magazine),
                               [](const Object& sibling) { return sibling->GetType() == mkdObjectType::WorkPiece; });
}

/// @param part a workpiece, or a stock that has none
/// @returns null, and a line in the log, for a workpiece without a stock
std::shared_ptr<TargetGroup> MakeGroup(const vxRovanMachDef& machine, const misc::vxstring& magazine,
                                       const Object& part)
{
    const bool isWorkpiece = part->GetType() == mkdObjectType::WorkPiece;
    const auto group = std::make_shared<TargetGroup>();
    group->magazine = magazine;
    if (isWorkpiece)
        group->workpiece = part;
    group->stock =
        misc::DynamicPointerCast<mkdStockGeometry>(isWorkpiece ? machine.GetStock(part->GetName(), magazine) : part);
    if (!group->stock)
    {
        WriteToLog(u"This workpiece isn't cut, since it has no stock: " + part->GetName());
        return nullptr;
    }
    group->initialStock =
        misc::DynamicPointerCast<mkdPolygonalGeometry>(machine.GetInitialStock(group->stock->GetName(), magazine));
    return group;
}

void ShapeInitialStock(VerifiedSimulation& simulation, const TargetGroup& group)
{
    if (!group.initialStock || !group.stock->GetMesh())
        return;
    // An initial stock with triangles of its own keeps them. Otherwise it gets a new mesh made
    // from that of the stock, so that the two don't share one.
    const auto& shape = group.initialStock->GetMesh();
    if (!shape || shape->GetNumberOfTriangles() == 0)
        simulation.GetShownStocks().SetMesh(group.initialStock,
                                            misc::MakeAutoPointer<cadcam::vxTMesh<float>>(*group.stock->GetMesh()));
}

} // namespace

TargetGroups FindTargetGroups(VerifiedSimulation& simulation)
{
    const vxRovanMachDef& machine = simulation.GetMachineDefinition();
    const MountedMagazines mounted = CollectMountedMagazines(simulation);
    // A magazine M mounted at A and at B is two entries in mounted but one name here, so its tree
    // is walked once.
    std::set<misc::vxstring> trees = {{}}; // the machine's own come first
    for (const auto& [mountPoint, magazine] : mounted)
        trees.insert(magazine);
    // The walk over the machine's own tree can also meet parts of mounted magazines. They are left
    // to the walk over their magazine, where the group gets the magazine's name too.
    const auto belongsToMachine = [&](const Object& part)
    {
        return std::ranges::none_of(mounted,
                                    [&](const auto& magazine)
                                    { return machine.ContainsObjectInTree(part->GetName(), magazine.second); });
    };

    TargetGroups groups;
    for (const misc::vxstring& tree : trees)
        machine.ForEachObject(
            [&](const Object& part)
            {
                if (tree.empty() && !belongsToMachine(part))
                    return;
                // The workpiece beside it makes the group and fetches the stock, so the stock
                // makes none of its own.
                if (part->GetType() == mkdObjectType::StockGeometry && StandsBesideWorkpiece(machine, tree, part))
                    return;
                if (const auto group = MakeGroup(machine, tree, part))
                    groups.push_back(group);
            },
            CutKinds,
            tree);
    for (const auto& group : groups)
        ShapeInitialStock(simulation, *group);
    return groups;
}

} // namespace rovan
