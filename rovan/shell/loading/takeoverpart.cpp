/*
 * Rewrites input operations so that they work on a part as an earlier job left it. TakeOverPart
 * goes through them from the front, swaps the mounted workpiece for the one left over, and sets
 * the places of stock and workpiece. Each helper copies one list of the operation, changes it and
 * sets it back.
 */
#include <rovan/shell/loading/takeoverpart.h>

#include <algorithm>

namespace shell
{
namespace
{

using Input = vxRovanCADCAMInputOperation;

void ReplaceMountedPart(const MountingRecord& left, Input& operation)
{
    Input::Mountings mountings = operation.GetMountings();
    const auto found = std::ranges::find(mountings, left.mountedWorkpiece, &Input::Defines::Mounting::object);
    if (found == mountings.end())
        return;
    found->object = left.workpiece.name;
    found->transfersStock = true;
    operation.SetMountings(mountings);
}

void ReplaceObjectOfJobs(const MountingRecord& left, Input& operation)
{
    Input::ToolJobs jobs = operation.GetToolJobs();
    for (Input::Defines::ToolJob& job : jobs)
        if (job.objectName == left.mountedWorkpiece)
            job.objectName = left.workpiece.name;
    operation.SetToolJobs(jobs);
}

void PlaceParts(const MountingRecord& left, Input& operation)
{
    Input::Transforms transforms;
    // The entry of the stock gives way to two, for stock and workpiece; without such an entry
    // neither is placed.
    for (const auto& transform : operation.GetTransforms())
        if (transform.first == left.stock.name)
            for (const MountingRecord::Place& place : {left.stock, left.workpiece})
                transforms.emplace_back(place.name, place.matrix);
        else
            transforms.push_back(transform);
    operation.SetTransforms(transforms);
}

} // namespace

void TakeOverPart(const MountingRecord& left, vxRovanOperationsProgramme::Operations& operations)
{
    constexpr double Tolerance = 1e-5;
    if (left.stock.matrix.IsIdentity(Tolerance))
        return;
    for (Input& operation : operations)
    {
        // The operation with this number stays as it is, and so do those after it. If none has it,
        // all are changed.
        if (operation.GetNumber() == left.operationNumber)
            return;
        if (!left.mountedWorkpiece.empty())
        {
            ReplaceMountedPart(left, operation);
            ReplaceObjectOfJobs(left, operation);
        }
        PlaceParts(left, operation);
    }
}

} // namespace shell
