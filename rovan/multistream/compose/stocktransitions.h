#pragma once

#include <rovan/operations/input/vxRovanOperationDefines.h>

#include <cadcam/posted/vxEnrichedPostedMoveN.h>

/// What an operation does with the stock on which its first tool works.
struct StockState
{
    using Mode = vxRovanOperationDefines::TurningSpindleMode;

    [[nodiscard]] static bool IsTurning(Mode mode) noexcept
    {
        return mode != Mode::NotTurning && mode != Mode::Undefined;
    }
    [[nodiscard]] bool IsTurning() const noexcept { return IsTurning(mode); }

    misc::vxstring workpiece; ///< to which the stock belongs; may be empty
    Mode mode = Mode::Undefined;
    vxEnrichedPostedMoveN::Types firstMove = vxEnrichedPostedMoveN::TYPE_UNDEFINED;
};

/// How a stock turns of which two operations that run at the same time have something to say. Where they want different
/// things, that depends on the moves with which they begin.
/// @param second on the same workpiece, unless one of them has none
/// @param previous how the stock turned in the operation before
[[nodiscard]] StockState::Mode CombineStockModes(const StockState& first, const StockState& second,
                                                 StockState::Mode previous);

/// Whether a stock goes on to turn that stands or has no mode after all. Undefined when nothing speaks for it.
[[nodiscard]] StockState::Mode ContinueStockMode(const StockState& first, const StockState& second,
                                                 StockState::Mode previous);
