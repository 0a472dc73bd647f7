/*
 * Builds the work coordinate points of a joint operation from the operations of its streams: the
 * first move settles which points there are and in what order, then the moves add their
 * transforms, and the finished list replaces the old one.
 */
#include <rovan/shell/loading/streamzeropoints.h>

#include <rovan/operations/moves/ReferenceStreamLocation.h>

#include <algorithm>

namespace shell
{
namespace
{

using opCollection::ReferenceStreamLocation;
using opCollection::vxRovanCoreOperation;
using WorkCoordinatePoint = vxRovanOperationDefines::WorkCoordinatePoint;

} // namespace

void CollectWorkCoordinatePoints(vxRovanCoreOperation& operation)
{
    const auto first = operation.moves.front().GetReferenceStreamLocations();
    if (!first || first->empty())
        return;
    std::vector<WorkCoordinatePoint> points;
    for (const ReferenceStreamLocation& location : *first)
        points.emplace_back(location.operation->GetWorkCoordinatePoint().GetWorkpieceName());

    // Once the first move has locations, each later one needs them too.
    for (auto move = operation.moves.begin(); !move.IsEnd(); ++move)
        for (const ReferenceStreamLocation& location : *move->GetReferenceStreamLocations())
        {
            // A move with index 4 here that is number 7 in its stream has its transform read at 7
            // and stored at 5.
            const auto& transforms = *location.operation->GetWorkCoordinatePoint().GetTransforms();
            const auto transform = transforms.find(location.moveNumber);
            const auto entry = std::ranges::find(*first, location.stream, &ReferenceStreamLocation::stream);
            if (transform != transforms.end() && entry != first->end())
                points[static_cast<std::size_t>(entry - first->begin())].GetTransforms()->insert_or_assign(
                    move.GetIndex() + 1, transform->second);
        }
    operation.workCoordinatePoints = std::move(points);
}

} // namespace shell
