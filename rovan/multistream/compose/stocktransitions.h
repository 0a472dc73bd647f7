#pragma once

#include <rovan/operations/input/vxRovanOperationDefines.h>

#include <cadcam/posted/vxEnrichedPostedMoveN.h>

/// What an operation does with the stock on which its first tool works.
struct StockState
{
    using Mode = vxRovanOperationDefines::TurningSpindleMode;

    [[nodiscard]] bool IsTurning() const noexcept { return mode != Mode::NotTurning && mode != Mode::Undefined; }

    misc::vxstring workpiece; ///< to which the stock belongs; may be empty
    Mode mode = Mode::Undefined;
    vxEnrichedPostedMoveN::Types firstMove = vxEnrichedPostedMoveN::TYPE_UNDEFINED;
    bool hasAdvanced = false; ///< see StreamPart
};

/// How a stock turns of which two operations that run at the same time say different things. That depends on the moves
/// with which they begin.
/// @param second on the same workpiece, unless one of them has none
/// @param previous how the stock turned in the operation before
[[nodiscard]] StockState::Mode CombineStockModes(const StockState& first, const StockState& second,
                                                 StockState::Mode previous);

/// Whether a stock goes on to turn that stands or has no mode after all. Undefined when nothing speaks for it.
[[nodiscard]] StockState::Mode ContinueStockMode(const StockState& first, const StockState& second,
                                                 StockState::Mode previous);
