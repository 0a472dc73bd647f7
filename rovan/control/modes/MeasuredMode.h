#pragma once

#include <rovan/control/measures/MoveMeasure.h>
#include <rovan/control/modes/vxRovanSimulationController.h>

/// Goes on by a measure of the way, whatever the lengths of the moves. So it also stops within moves.
class MeasuredMode : public vxRovanSimulationController
{
public:
    using vxRovanSimulationController::vxRovanSimulationController;

    [[nodiscard]] bool IsPositionInsideMoves() const noexcept override { return true; }
    void Reset() override;

protected:
    /// Null without a programme.
    [[nodiscard]] virtual misc::vxAutoPointer<const MoveMeasure> GetMeasure() const = 0;

    /// Where the simulation stands.
    [[nodiscard]] double GetPoint() const;
    [[nodiscard]] double GetPoint(const MoveMeasure& measure) const;
    /// Where the last tick was going, if it was cut short. After a jump this is where the simulation stands.
    /// @param point the same as GetPoint
    [[nodiscard]] double GetLastTarget(double point) const;

    /// @param measure the mode's own
    /// @param target beyond the end for the end of the programme
    void StepTo(const MoveMeasure& measure, double target);
    /// @param nearest the number of a move; see MoveMeasure::FindMove
    void JumpTo(double point, std::uint32_t nearest);

private:
    double m_target = 0;
    double m_reached = 0; ///< by the last tick, in moves
};
