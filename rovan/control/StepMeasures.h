#pragma once

#include <misc/core/vxAutoPointer.h>

#include <chrono>
#include <cstdint>

class vxRovanDynamicMoveInfo;
class vxRovanSimulationMovesCache;

/// What a simulation steps by: its clock, and what its way is measured by.
class StepMeasures
{
public:
    using Clock = std::chrono::steady_clock;

    /// Whatever a run does by the time goes by this one.
    [[nodiscard]] virtual Clock::time_point GetTime() const { return Clock::now(); }
    /// Whether it is later than that. Mostly it isn't, by many milliseconds, and that takes little time to see.
    [[nodiscard]] virtual bool IsPast(Clock::time_point time) const { return GetTime() > time; }
    /// Whether ticks come. None begins after they have been switched off.
    virtual void SetTicking(bool isTicking) = 0;
    /// The period between two ticks in milliseconds.
    virtual void SetStepTimerPeriod(std::uint32_t period) = 0;

    // Both are worked out when they are first asked for, and go with the programme.

    /// Tells when moves end.
    /// @throws exceptions::vxRovanTimeBasedException when the moves have no usable times
    [[nodiscard]] virtual misc::vxAutoPointer<const vxRovanDynamicMoveInfo> GetTimeInfoPointer() const = 0;
    /// How long moves are; null without a programme.
    [[nodiscard]] virtual misc::vxAutoPointer<const vxRovanSimulationMovesCache> GetSimulationMovesCache() = 0;
    /// Whether the lengths have been worked out.
    [[nodiscard]] virtual bool HasLengthModeInfo() const = 0;

protected:
    ~StepMeasures() = default;
};
