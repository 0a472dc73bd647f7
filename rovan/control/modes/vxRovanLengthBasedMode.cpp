/*
 * Takes a run forward by distance: each tick heads for a target length, and a new one is chosen
 * only when the last is reached, so a step cut short still goes on to its old target.
 */
#include <rovan/control/modes/vxRovanLengthBasedMode.h>

#include <rovan/control/measures/vxRovanSimulationMovesCache.h>

#include <cmath>

namespace
{

/// Up to which a tick has come where it was going.
constexpr double ReachedTolerance = 0.001;
constexpr double ShortestStep = 1e-10;

} // namespace

double vxRovanLengthBasedMode::GetStepFactor(short speed) const
{
    // With a frame rate limit, speed -1 gives 1 / 3.2 = 0.3125; without one it gives 0.5. Speed 3
    // gives 8 either way.
    return speed < 0 && GetSimulation().GetMaxFrameRate() > 0 ? std::pow(3.2, speed) : std::ldexp(1.0, speed);
}

/// Each operation is seen to its end.
bool vxRovanLengthBasedMode::CanContinue() const
{
    const SimulationPosition& position = GetSimulation().GetPosition();
    return position.move != --position.operation->moves.end();
}

misc::vxAutoPointer<const MoveMeasure> vxRovanLengthBasedMode::GetMeasure() const
{
    return GetSimulation().GetMeasures().GetSimulationMovesCache();
}

void vxRovanLengthBasedMode::Advance(bool /*isPictureHeld*/)
{
    const auto lengths = GetSimulation().GetMeasures().GetSimulationMovesCache();
    if (lengths == nullptr)
        return;
    const double point = GetPoint(*lengths);
    double target = GetLastTarget(point);
    if (point + ReachedTolerance >= target)
    {
        const double averageMove = lengths->GetTotal() / GetSimulation().GetProgramme()->GetTotalMoveEntryCount();
        // With a total length of 0 the average is 0 as well, and the lower bound still leaves a
        // step above 0.
        target = point + std::max(ShortestStep, GetStepFactor(GetSimulationSpeed()) * averageMove);
    }
    StepTo(*lengths, target);
}
