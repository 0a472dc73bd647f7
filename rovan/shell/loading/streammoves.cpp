/*
 * Gathers facts about an operation that are spread over its moves and streams. Where a move lists
 * locations in several streams, the answer comes from what those point to: jaw changes from the
 * source moves, zero points from the transforms of the source operations. FindJawMoves just reads
 * the operation, while CollectWorkCoordinatePoints replaces its points.
 */
#include <rovan/shell/loading/streammoves.h>

#include <rovan/operations/moves/ReferenceStreamLocation.h>
#include <rovan/shell/core/jaws.h>

#include <algorithm>

namespace shell
{
namespace
{

using opCollection::ReferenceStreamLocation;
using opCollection::vxRovanCoreMove;
using opCollection::vxRovanCoreOperation;
using Spindle = vxRovanOperationDefines::SpindleInformation;
using WorkCoordinatePoint = vxRovanOperationDefines::WorkCoordinatePoint;

/// Nothing is known of a stock whose mode isn't.
bool HasKnownMode(const Spindle& spindle)
{
    using Mode = vxRovanOperationDefines::TurningSpindleMode;
    return spindle.GetMode() == Mode::Turning || spindle.GetMode() == Mode::TurningClockwise ||
           spindle.GetMode() == Mode::TurningCounterClockwise;
}

bool ChangesJawsInAnyStream(const vxRovanCoreMove& move)
{
    // A move with a list of locations is judged by the source moves alone; an empty list gives
    // false.
    const auto locations = move.GetReferenceStreamLocations();
    return locations
               ? std::ranges::any_of(
                     *locations, [](const ReferenceStreamLocation& location) { return ChangesJaws(*location.move); })
               : ChangesJaws(move);
}

} // namespace

std::set<std::uint32_t> FindJawMoves(const vxRovanCoreOperation& operation)
{
    // One stock of unknown mode is enough to report nothing. The check for emptiness is needed
    // because all_of is true for an empty list.
    if (operation.stockSpindles.empty() || !std::ranges::all_of(operation.stockSpindles, HasKnownMode))
        return {};
    std::set<std::uint32_t> numbers;
    // The search steps over the first move, so the operation must have one.
    for (auto move = std::next(operation.moves.begin()); !move.IsEnd(); ++move)
        if (ChangesJawsInAnyStream(*move))
            numbers.insert(move->GetNciNr());
    return numbers;
}

void CollectWorkCoordinatePoints(vxRovanCoreOperation& operation)
{
    const auto first = operation.moves.front().GetReferenceStreamLocations();
    if (!first || first->empty())
        return;
    std::vector<WorkCoordinatePoint> points;
    for (const ReferenceStreamLocation& location : *first)
        points.emplace_back(location.operation->GetWorkCoordinatePoint().GetWorkpieceName());

    for (auto move = operation.moves.begin(); !move.IsEnd(); ++move)
        for (const ReferenceStreamLocation& location : *move->GetReferenceStreamLocations())
        {
            // The transform is found by the move's number in its own stream, but stored under its
            // place in this operation, counted from 1.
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
