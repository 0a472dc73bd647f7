#pragma once

#include <rovan/control/modes/MeasuredMode.h>

/// Goes on by machining time: at speed 0 the simulation takes as long as the machine will.
class vxRovanTimeBasedMode final : public MeasuredMode
{
public:
    /// In runs that nobody watches, the ini file of the automation may say how many seconds each tick stands for, by
    /// its key TimeBasedModeForcedStep.
    /// @throws vxmiscException 2579 when that is no number
    explicit vxRovanTimeBasedMode(SteppedSimulation& simulation);

    [[nodiscard]] double GetTimePosition() const override { return GetPoint(); }
    void SetCurrentMoveUsingTimeBasedModePosition(double time) override;

protected:
    void Advance(bool isPictureHeld) override;
    [[nodiscard]] double GetStepFactor(short speed) const override;
    /// More ticks would only keep a processor busy.
    [[nodiscard]] std::uint32_t GetTickPeriod(short /*speed*/) const override { return m_forcedStep ? 0 : 1; }
    [[nodiscard]] misc::vxAutoPointer<const MoveMeasure> GetMeasure() const override;
    /// It gets no further by more ticks, but moves more smoothly by more pictures.
    [[nodiscard]] double GetPauseOfPictures() const override { return 0.25; }

    // The simulation doesn't catch up on what was no machining.

    void OnRun() override { m_lastTick = GetSimulation().GetMeasures().GetTime(); }
    void OnOperationChanged() override { OnRun(); }

private:
    std::optional<double> m_forcedStep; ///< in seconds
    StepMeasures::Clock::time_point m_lastTick = GetSimulation().GetMeasures().GetTime();
};
