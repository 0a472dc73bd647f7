#pragma once

#include <rovan/control/modes/MeasuredMode.h>

/// Goes on by lengths of the way, so that the tool moves evenly: at speed 0 by the length of an average move a tick.
class vxRovanLengthBasedMode final : public MeasuredMode
{
public:
    using MeasuredMode::MeasuredMode;

    [[nodiscard]] double GetLengthPosition() const override { return GetPoint(); }
    void SetCurrentMoveUsingLengthBasedModePosition(double length) override { JumpTo(length, 1); }

protected:
    void Advance(bool isPictureHeld) override;
    [[nodiscard]] double GetStepFactor(short speed) const override;
    [[nodiscard]] bool CanContinue() const override;
    [[nodiscard]] misc::vxAutoPointer<const MoveMeasure> GetMeasure() const override;
};
