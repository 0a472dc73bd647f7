/*
 * Moves the simulation on by time. Each tick turns the seconds since the last one, or a fixed step
 * from the automation's ini file, into a target on the time measure, scaled by the speed. The
 * fixed step is read once, at construction.
 */
#include <rovan/control/modes/vxRovanTimeBasedMode.h>

#include <rovan/control/measures/vxRovanDynamicMoveInfo.h>
#include <rovan/messages/vxRovanUtilsForAutomation.h>
#include <rovan/settings/vxRovanIniParams.h>

#include <misc/core/numbertext.h>

#include <cmath>
#include <limits>
#include <utility>

namespace
{

constexpr double NotForced = -1;

std::optional<double> ReadForcedStep()
{
    if (!vxRovanUtilsForAutomation::IsAutomationEnabled())
        return std::nullopt;
    const double step = misc::FromString<double>(
        vxRovanIniParams::GetIniString(vxRovanIniParams::GetCurrentSettingsKey(),
                                       u"TimeBasedModeForcedStep",
                                       u"-1.000000",
                                       vxRovanUtilsForAutomation::GetIniFileNameForAutomation()));
    // A value within the tolerance of -1, such as the default text, leaves the step to the clock.
    // With 0.5 each tick is worth half a second at speed 0.
    return std::abs(step - NotForced) > MoveMeasure::Tolerance ? std::optional(step) : std::nullopt;
}

} // namespace

vxRovanTimeBasedMode::vxRovanTimeBasedMode(SteppedSimulation& simulation)
    : MeasuredMode(simulation), m_forcedStep(ReadForcedStep())
{
}

double vxRovanTimeBasedMode::GetStepFactor(short speed) const
{
    // Speed 0 gives 1, speed 3 gives 2^3 = 8, and speed -2 gives 1.37^-2, about 0.53.
    return std::pow(speed < 0 ? 1.37 : 2.0, speed);
}

misc::vxAutoPointer<const MoveMeasure> vxRovanTimeBasedMode::GetMeasure() const
{
    return GetSimulation().GetMeasures().GetTimeInfoPointer();
}

/// Among moves that take no time it stays where it is.
void vxRovanTimeBasedMode::SetCurrentMoveUsingTimeBasedModePosition(double time)
{
    const SimulationPosition& position = GetSimulation().GetPosition();
    // At the end there is no move to ask for its number, so 1 stands in.
    JumpTo(time, position.move.IsEnd() ? 1 : position.move->GetNciNr());
}

void vxRovanTimeBasedMode::Advance(bool isPictureHeld)
{
    const auto now = GetSimulation().GetMeasures().GetTime();
    // The exchange notes this tick even when the step is forced, so no span of time is counted
    // twice.
    const std::chrono::duration<double> sinceTick = now - std::exchange(m_lastTick, now);
    const double step = m_forcedStep.value_or(sinceTick.count()) * GetStepFactor(GetSimulationSpeed());
    // A held picture makes the target infinite, so that elapsed time doesn't limit the step.
    if (const auto times = GetMeasure())
        StepTo(*times,
               isPictureHeld ? std::numeric_limits<double>::infinity() : GetLastTarget(GetPoint(*times)) + step);
}
