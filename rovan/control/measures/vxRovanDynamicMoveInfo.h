#pragma once

#include <rovan/control/measures/MoveMeasure.h>
#include <rovan/operations/moves/MoveTimes.h>
#include <rovan/operations/store/vxRovanOperationListImpl.h>

/// When the moves of a programme end, in seconds of machining from its start.
class vxRovanDynamicMoveInfo final : public MoveMeasure, public opCollection::MoveTimes
{
public:
    using Operation = opCollection::vxRovanCoreOperation;

    /// Later changes of the moves don't count.
    /// @throws exceptions::vxRovanTimeBasedException when the moves together take longer than a number can say
    explicit vxRovanDynamicMoveInfo(const opCollection::vxRovanOperationListImpl& programme);

    [[nodiscard]] double TimeAt(const opCollection::vxRovanCoreMove& move) const override
    {
        return At(move.GetNciNr(), move.GetCompletionFactor());
    }

    [[nodiscard]] double GetTotalTime() const noexcept { return GetTotal(); }

    // What comes after the first move of the operation, which only leads there.

    [[nodiscard]] double GetOperationTime(const Operation& operation) const;
    /// @param time since the start of the programme; 0 before the operation
    [[nodiscard]] double GetTimeInOperation(const Operation& operation, double time) const;
};
