/*
 * Keeps the controller that steps the simulation in line with the chosen metrics, and the measures
 * of time and length that go with them. The controller is made on first use and lives in the
 * shared core; a change of metrics pauses a run, gets the measures, swaps the controller and lets
 * the run go on. Times and lengths are worked out when first asked for and kept until Forget drops
 * them, so it has to be called whenever the moves change.
 */
#include <rovan/shell/position/Metrics.h>

#include <rovan/control/measures/vxRovanDynamicMoveInfo.h>
#include <rovan/control/measures/vxRovanSimulationMovesCache.h>
#include <rovan/control/modes/checksontheway.h>
#include <rovan/control/modes/vxRovanLengthBasedMode.h>
#include <rovan/control/modes/vxRovanMoveBasedMode.h>
#include <rovan/control/modes/vxRovanTimeBasedMode.h>
#include <rovan/errors/vxRovanException.h>
#include <rovan/errors/vxRovanTimeBasedException.h>
#include <rovan/verification/StockCutting.h>

namespace shell
{

namespace
{

std::shared_ptr<vxRovanSimulationController> MakeController(SteppedSimulation& simulation, Metrics::Kind kind)
{
    switch (kind)
    {
    case Metrics::Kind::MoveBased:
        return std::make_shared<vxRovanMoveBasedMode>(simulation);
    case Metrics::Kind::TimeBased:
        return std::make_shared<vxRovanTimeBasedMode>(simulation);
    case Metrics::Kind::LengthBased:
        return std::make_shared<vxRovanLengthBasedMode>(simulation);
    default:
        throw exceptions::vxRovanException(0, u"Unknown simulation metrics, please revisit code");
    }
}

} // namespace

std::shared_ptr<vxRovanSimulationController> Metrics::GetSimulationController()
{
    if (m_core.controller == nullptr)
        m_core.controller = MakeController(m_core.simulation, m_core.settings.metrics);
    return m_core.controller;
}

void Metrics::Tick()
{
    if (m_core.controller != nullptr)
        m_core.controller->Tick();
}

void Metrics::SetSimulationMetrics(Kind kind)
{
    const auto before = m_core.controller;
    // Without a controller even the same kind goes on, so that one gets made.
    if (kind == m_core.settings.metrics && before != nullptr)
        return;
    // Made before the run is paused, so that an unknown kind throws while all is as it was. It
    // becomes the current one only once Prepare has succeeded.
    const auto next = MakeController(m_core.simulation, kind);
    if (before != nullptr)
        next->TakeSpeed(*before);

    const bool isRunning = m_core.status == vxRovanSimulationStatus::Running;
    if (isRunning)
        GetSimulationController()->Pause();
    try
    {
        Prepare(kind);
    }
    catch (...)
    {
        // This nested call finds the run already paused and so doesn't resume it; that is left to
        // the lines below, with whichever controller is then the current one.
        if (kind == Kind::TimeBased) // which leaves nothing but the moves to go by
            SetSimulationMetrics(Kind::MoveBased);
        if (isRunning && m_core.status == vxRovanSimulationStatus::Paused) // else a handler has ended the run
            GetSimulationController()->Run();
        throw;
    }

    // Setting and controller change together before anybody is notified, so handlers that ask find
    // the new state.
    m_core.settings.metrics = kind;
    m_core.controller = next;
    m_view.ShowSimulationModeDisplay(kind == Kind::TimeBased);
    m_core.dispatcher.NotifySimulationMetricsChanged();
    if (m_core.verification != nullptr && m_core.verification->IsEnabled())
        m_core.dispatcher.NotifyGougeExcessReportInvalidate();
    m_view.ShowWork();
    // Asks for the controller again instead of using next, as a handler may have changed the
    // metrics once more.
    if (isRunning && m_core.status == vxRovanSimulationStatus::Paused)
        GetSimulationController()->Run();
}

/// Gets what the metrics need while the old ones still hold.
void Metrics::Prepare(Kind kind)
{
    // Only the side effect counts: the measure is stored for later, or the exception stops the
    // change of metrics.
    if (kind == Kind::TimeBased)
        static_cast<void>(GetTimeInfoPointer());
    else if (kind == Kind::LengthBased)
        static_cast<void>(GetSimulationMovesCache());
    else if (m_core.position.completion != 1 && m_core.GetCurrentMove() != nullptr)
    {
        // This is still the old controller, or one of the old kind. It finishes a move that is,
        // say, 0.4 done, so that stepping by moves starts between two of them.
        const auto controller = GetSimulationController();
        controller->Reset();
        controller->LongStep({.nciNr = m_core.GetCurrentNciNr()}); // to its end, from where it is
    }
}

void Metrics::SetSimulationSpeed(std::int16_t speed)
{
    if (m_core.controller == nullptr)
        misc::ThrowNullAccess();
    // A share of its own keeps the controller alive through the call, even if it is replaced
    // meanwhile.
    const auto controller = m_core.controller;
    controller->SetSimulationSpeed(speed);
}

void Metrics::SetTicking(bool isTicking)
{
    if (isTicking)
        m_timer.Resume();
    else
        m_timer.Suspend();
}

void Metrics::SetStepTimerPeriod(std::uint32_t period)
{
    m_timer.SetPeriod(period);
}

Metrics::TimeTable Metrics::GetTimeInfoPointer() const
{
    // Without operations the result is null. After a failure it stays unset, so the next request
    // tries again.
    if (m_times == nullptr && !m_core.programme->operations->Empty())
        try
        {
            m_times = misc::MakeAutoPointer<const vxRovanDynamicMoveInfo>(*m_core.programme->operations);
        }
        catch (const exceptions::vxRovanTimeBasedException&)
        {
            // TakeProgramme goes by this flag when it gives up stepping by time.
            m_core.programme->hasValidTimes = false;
            throw;
        }
    return m_times;
}

Metrics::MovesCache Metrics::GetSimulationMovesCache()
{
    if (m_lengths != nullptr) // asked for several times in each tick
        return m_lengths;
    // Keeps the operations alive while they are measured, even if the core gets another programme
    // meanwhile.
    const std::shared_ptr<const Programme> programme = m_core.programme;
    if (!programme->operations->Empty())
        m_lengths = misc::MakeAutoPointer<const vxRovanSimulationMovesCache>(*programme->operations,
                                                                             MeasurePathLengths(m_core.simulation));
    return m_lengths;
}

double Metrics::GetSimulationProgression(const Core::Move& move, double fraction, Kind kind)
{
    // Has to come first, since both measures are null without operations and are dereferenced
    // below.
    if (m_core.programme->operations->Empty())
        return 0;
    const auto getShare = [&](const MoveMeasure& measure)
    {
        const double total = measure.GetTotal();
        // A way or time of practically no length counts as 0 instead of being divided by.
        return total > MoveMeasure::Tolerance ? measure.At(move.GetNciNr(), fraction) / total : 0;
    };
    switch (kind)
    {
    case Kind::MoveBased:
        // Block numbers count from 1: the third of 10 moves, half done, gives (3 - 1 + 0.5) / 10 =
        // 0.25.
        return (move.GetBlockNr() - 1 + fraction) / m_core.programme->operations->GetOverallMoveCount();
    case Kind::TimeBased:
        return getShare(*GetTimeInfoPointer());
    case Kind::LengthBased:
        return getShare(*GetSimulationMovesCache());
    default:
        return 0;
    }
}

double Metrics::GetSimulationLength()
{
    return GetSimulationMovesCache()->GetTotalLength();
}

void Metrics::TakeProgramme()
{
    if (!m_core.programme->hasValidTimes && m_core.settings.metrics == Kind::TimeBased)
        SetSimulationMetrics(Kind::MoveBased);
}

void Metrics::PrepareRun()
{
    // Checks on the way need the lengths too, whatever the simulation steps by.
    if (m_core.settings.metrics == Kind::LengthBased || IsCheckingOnTheWay(m_core.simulation))
        static_cast<void>(GetSimulationMovesCache());
}

void Metrics::Forget()
{
    // The next request measures anew; the controller stays, but starts afresh.
    m_times = {};
    m_lengths = {};
    if (m_core.controller != nullptr)
        m_core.controller->Reset();
}

double Metrics::TimeAt(const Core::Move& move) const
{
    return GetTimeInfoPointer()->TimeAt(move);
}

} // namespace shell
