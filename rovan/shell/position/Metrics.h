#pragma once

#include <rovan/operations/moves/MoveTimes.h>
#include <rovan/shell/collision/vxRovanShellCollisionControl.h>

#include <misc/threads/vxEnhancedWinTimer.h>

#include <platform/clock.h>

#include <functional>

namespace shell
{

/// What the simulation steps by, with the controller that does so: moves, time, or the length of the way. And the
/// clock.
class Metrics final : public opCollection::MoveTimes, public StepMeasures
{
public:
    using Kind = rovan::SimulationMetrics::vxSimulationMetrics;
    using TimeTable = misc::vxAutoPointer<const vxRovanDynamicMoveInfo>;
    using MovesCache = misc::vxAutoPointer<const vxRovanSimulationMovesCache>;

    Metrics(Core& core, View& view) : m_core(core), m_view(view) {}

    /// Makes one when there is none. Whoever lets it run keeps the share: handlers may change the metrics.
    [[nodiscard]] std::shared_ptr<vxRovanSimulationController> GetSimulationController();

    /// Goes on a little, if the simulation runs.
    void Tick();

    /// A run goes on with them.
    /// @throws exceptions::vxRovanException for a number that isn't one of the kinds; nothing has changed then
    void SetSimulationMetrics(Kind kind);
    /// @throws misc::vxException "Accessing VX_NULL pointer" while there is no controller
    void SetSimulationSpeed(std::int16_t speed);

    /// Takes the place of the clock, so that a run can be repeated tick by tick.
    void SetClock(std::function<Clock::time_point()> clock) { m_clock = std::move(clock); }

    [[nodiscard]] Clock::time_point GetTime() const override { return m_clock ? m_clock() : Clock::now(); }
    [[nodiscard]] bool IsPast(Clock::time_point time) const override
    {
        return m_clock ? m_clock() > time : platform::IsPast(time);
    }
    void SetTicking(bool isTicking) override;
    void SetStepTimerPeriod(std::uint32_t period) override;
    [[nodiscard]] TimeTable GetTimeInfoPointer() const override;
    [[nodiscard]] MovesCache GetSimulationMovesCache() override;
    [[nodiscard]] bool HasLengthModeInfo() const noexcept override { return !m_lengths.IsNull(); }

    /// Whether the simulation runs as fast as it can, so that the next tick is due as soon as one is done.
    [[nodiscard]] bool IsRestless() const noexcept { return m_timer.IsRestless(); }

    /// Which window hears the ticks.
    void SetWindow(const platform::WindowHandle& window) { m_timer.SetWindow(window); }

    /// How far the simulation has come where this share of the move is done: from 0 to 1.
    [[nodiscard]] double GetSimulationProgression(const Core::Move& move, double fraction, Kind kind);
    /// The length of the way of all operations.
    /// @throws misc::vxException "Accessing VX_NULL pointer" without operations
    [[nodiscard]] double GetSimulationLength();

    /// The programme has been loaded. Steps by moves when they have no usable times.
    void TakeProgramme();
    /// Measures the way if it will be needed, so that it isn't done in the middle of a run. The machine must stand in
    /// the programme, for nobody hears how it is equipped on the way.
    void PrepareRun();
    /// The programme has gone, or its moves are other ones.
    void Forget();

private:
    [[nodiscard]] double TimeAt(const Core::Move& move) const override;
    void Prepare(Kind kind);

    Core& m_core;
    View& m_view;
    std::function<Clock::time_point()> m_clock; ///< empty for the true one
    misc::vxEnhancedWinTimer m_timer{{}, 0};
    mutable TimeTable m_times; ///< null until somebody needs it; the same for the lengths
    MovesCache m_lengths;
};

} // namespace shell
