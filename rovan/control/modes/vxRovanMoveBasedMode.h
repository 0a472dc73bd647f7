#pragma once

#include <rovan/control/modes/vxRovanSimulationController.h>

/// Goes on by whole moves: by one a tick or, at speeds above 0, by twice as many for each step of the speed. Below 0
/// the ticks come more slowly.
class vxRovanMoveBasedMode final : public vxRovanSimulationController
{
public:
    using vxRovanSimulationController::vxRovanSimulationController;

    [[nodiscard]] bool IsPositionInsideMoves() const noexcept override { return false; }

protected:
    void Advance(bool isPictureHeld) override;
    [[nodiscard]] double GetStepFactor(short speed) const override;
    [[nodiscard]] std::uint32_t GetTickPeriod(short speed) const override;
};
