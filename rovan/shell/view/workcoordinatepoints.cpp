/*
 * Works out which objects get a work coordinate point and with which transform. Without a current
 * operation it is the workpiece of the machine; otherwise the points of the operation are matched
 * to toolpaths, by its tool jobs if it has some and by the workpieces if not. Transforms depend on
 * how many moves are done, which is counted once and handed down. The result is keyed by object
 * name, so a later entry for the same name replaces the earlier one.
 */
#include <rovan/shell/view/workcoordinatepoints.h>

#include <rovan/machine/query/names.h>
#include <rovan/machine/query/walks.h>
#include <rovan/operations/tooljobs/jobobjects.h>

#include <algorithm>

namespace shell
{
namespace
{

using namespace rovan::vxRovanMachDefHelper;
using misc::vxstring;
using rovan::mkdObjectType;
using Points = vxRovanGraphRepresentation::WorkCoordinatePoints;
using Point = vxRovanOperationDefines::WorkCoordinatePoint;

/// Counted from 1 in the current operation; a move that isn't done yet doesn't count.
std::uint64_t GetMoveIndex(const Core& core)
{
    const Core::Operation& operation = *core.position.operation;
    // At the end there is no move to read a number from, and all of them are done. This also keeps
    // front() from being called on an operation without moves.
    if (core.position.move.IsEnd())
        return operation.moves.size();
    // Relies on the numbers rising by one with each move. If the first is 100 and the current one
    // 103, three moves lie before it: the result is 4 once it is complete and 3 while it is at
    // half.
    const std::uint32_t movesBefore = core.position.move->GetNciNr() - operation.moves.front().GetNciNr();
    return movesBefore + (core.position.completion == 1 ? 1U : 0U);
}

/// Each transform holds from its move on, and the first one also before.
Points::mapped_type GetTransform(const Point& point, std::uint64_t moveIndex)
{
    const Point::Transforms& transforms = *point.GetTransforms();
    if (transforms.empty())
        return {};
    // Finds the first transform that starts after the move, so the one before it holds. With
    // transforms at 1 and 5, move 4 gets that of 1 and move 5 its own; index 0 has none before it
    // and takes the first.
    const auto next = transforms.upper_bound(moveIndex);
    return next != transforms.begin() ? std::prev(next)->second : next->second;
}

Points GetPointOfMachine(const rovan::vxNameMap& objects)
{
    const auto find = [&](mkdObjectType kind, const vxstring& usualName)
    {
        const std::vector<vxstring> names = CollectNamesOfKind(objects, kind);
        // Without an object of that kind, one that merely has the usual name will do.
        return objects.find(names.empty() ? usualName : names.front());
    };
    const auto workpiece = find(mkdObjectType::WorkPiece, u"workpiece");
    const bool isWhole = workpiece != objects.end() && find(mkdObjectType::StockGeometry, u"stock") != objects.end() &&
                         find(mkdObjectType::ToolpathGeometry, u"toolpath") != objects.end();
    // The point is keyed by the workpiece itself here, not by a toolpath, and has a default
    // transform. It needs a stock and a toolpath to be there as well.
    return isWhole ? Points{{workpiece->first, {}}} : Points();
}

/// Below the object or, as a workpiece carries nothing, beside it.
vxstring FindToolpath(const rovan::vxRovanMachDef& machine, const vxstring& name)
{
    const vxstring below = FindFirstOfKindBelow(machine.GetNameMap(), name, mkdObjectType::ToolpathGeometry);
    const rovan::vxRovanMachDef::Object parent = GetParent(machine, name);
    // Without a parent there is nowhere else to look, and the empty name tells the caller to leave
    // the point out.
    return !below.empty() || !parent
               ? below
               : FindFirstOfKindBelow(machine.GetNameMap(), parent->GetName(), mkdObjectType::ToolpathGeometry);
}

/// Points without a name belong to the workpieces that no other point names, in turn.
Points GetPointsOfWorkpieces(const Core& core, std::uint64_t moveIndex)
{
    const rovan::vxRovanMachDef& machine = *core.machine.GetMachineDefinition();
    std::vector<vxstring> workpieces = CollectNamesOfKind(machine.GetNameMap(), mkdObjectType::WorkPiece);
    Points points;
    for (const Point& point : core.position.operation->workCoordinatePoints)
    {
        vxstring name = point.GetWorkpieceName();
        if (name.empty() && !workpieces.empty())
            name = workpieces.front();
        // Named or handed out, a workpiece is used up. With workpieces A and B, a point for A
        // followed by one without a name gives the second one B.
        std::erase(workpieces, name);
        if (const vxstring toolpath = FindToolpath(machine, name); !toolpath.empty())
            points[toolpath] = GetTransform(point, moveIndex);
    }
    return points;
}

Points GetPointsOfToolJobs(const Core& core, std::uint64_t moveIndex)
{
    const rovan::vxRovanMachDef& machine = *core.machine.GetMachineDefinition();
    const std::vector<Point>& workCoordinatePoints = core.position.operation->workCoordinatePoints;
    // Tells an operation whose points are placed from one where no point has a transform yet; jobs
    // without a point are treated differently in the two cases.
    const bool isAnyPlaced =
        std::ranges::any_of(workCoordinatePoints, [](const Point& point) { return !point.GetTransforms()->empty(); });
    Points points;
    for (const vxRovanOperationDefines::ToolJob& job : core.position.operation->toolJobs)
    {
        const auto point = std::ranges::find_if(
            workCoordinatePoints,
            [&](const Point& each)
            {
                // The job may name the workpiece itself or something in its subtree. The first
                // point that fits is taken.
                return each.GetWorkpieceName() == job.objectName ||
                       FindInSubtree(machine.GetNameMap(), each.GetWorkpieceName(), job.objectName);
            });
        // Once some point is placed, a job without one shows nothing. If none is placed, it still
        // gets a point, with a default transform.
        if (point == workCoordinatePoints.end() && isAnyPlaced)
            continue;
        const vxstring toolpath = vxRovanToolAssociation::GetToolpathGeometryOfToolJob(job, machine, true);
        if (!toolpath.empty())
            points[toolpath] =
                point != workCoordinatePoints.end() ? GetTransform(*point, moveIndex) : Points::mapped_type();
    }
    return points;
}

} // namespace

Points GetWorkCoordinatePoints(const Core& core)
{
    // The helpers dereference the definition, and below also the operation, without looking, so
    // both checks must come before them.
    if (!core.machine.GetMachineDefinition())
        return {};
    if (core.position.operation == nullptr)
        return GetPointOfMachine(core.machine.GetMachineDefinition()->GetNameMap());
    const std::uint64_t moveIndex = GetMoveIndex(core);
    return core.position.operation->toolJobs.empty() ? GetPointsOfWorkpieces(core, moveIndex)
                                                     : GetPointsOfToolJobs(core, moveIndex);
}

} // namespace shell
