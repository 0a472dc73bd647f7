/*
 * Adds up the times of the moves into a running total, indexed by move number, from which the
 * times of operations are then read as differences.
 */
#include <rovan/control/measures/vxRovanDynamicMoveInfo.h>

#include <rovan/errors/vxRovanTimeBasedException.h>

#include <cmath>

namespace
{

MoveMeasure::Ends AddTimes(const opCollection::vxRovanOperationListImpl& programme)
{
    MoveMeasure::Ends ends(MoveMeasure::BlockSize);
    // One entry more than there are moves, as 0 is the start: times of 2 and 3 seconds end at 2
    // and 5.
    ends.Resize(programme.GetTotalMoveEntryCount() + std::size_t(1));
    std::size_t number = 0;
    double end = 0;
    for (const auto& operation : programme.GetOperations())
        for (const opCollection::vxRovanCoreMove& move : operation->moves)
        {
            end += std::max(0.0, double(move.GetTime())); // some are a little below 0
            ends[++number] = end;
        }
    // No summand is negative, so an infinite time stays in the sum and one check at the end is
    // enough.
    if (!std::isfinite(end))
        throw exceptions::vxRovanTimeBasedException(exceptions::vxRovanTimeBasedException::InfiniteTime);
    return ends;
}

} // namespace

vxRovanDynamicMoveInfo::vxRovanDynamicMoveInfo(const opCollection::vxRovanOperationListImpl& programme)
    : MoveMeasure(AddTimes(programme))
{
}

double vxRovanDynamicMoveInfo::GetOperationTime(const Operation& operation) const
{
    // Needs an operation with moves; a single one gives 0.
    return At(operation.moves.back().GetNciNr()) - At(operation.moves.front().GetNciNr());
}

double vxRovanDynamicMoveInfo::GetTimeInOperation(const Operation& operation, double time) const
{
    return std::max(0.0, time - At(operation.moves.front().GetNciNr()));
}
