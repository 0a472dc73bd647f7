/*
 * Takes turns off a chain saw's third axis and gives them to the first rotary axis, which is
 * possible while the tool stays parallel to that axis in all steps. One shift for all steps, or
 * else a clamp for each, brings the third angles within their limits. The work is done on a copy,
 * which replaces the steps only once each of them keeps the linear limits.
 */
#include <post/toolpaths/sharedturns.h>

#include <post/moves/limits.h>
#include <post/toolpaths/FreeAxis.h>

#include <cadcam/values/vectors.h>

#include <misc/numbers/angles.h>

#include <algorithm>
#include <ranges>

namespace post
{
namespace
{

double GetThirdAngle(const PostedStep& step) noexcept
{
    return step.GetAngles()[2];
}

/// Empty unless the tool lies along the table's axis all the time.
std::optional<FreeAxis> FindSharedAxis(const PostedSteps& steps, const PoseSolver& solver)
{
    // An empty list has to stop here: front() below and minmax in ShareTurns need at least one
    // step.
    if (steps.empty() || solver.GetMachine().GetMachineType() != vxMachDef::ChainSaw)
        return {};
    const double tolerance = solver.GetParameters().GetPoleAngleTolDegree() * misc::RadiansPerDegree;
    const auto& direction = solver.GetMachine().GetRotaryAxes()[0].direction;
    // The cross product of unit vectors has the sine of their angle as its length, which for small
    // angles is the angle in radians. Opposite directions pass, too.
    const auto isAlong = [&](const PostedStep& step)
    { return GetLength(Cross(step.GetToolOrientation(), direction)) <= tolerance; };
    if (!std::ranges::all_of(steps, isAlong))
        return {};
    PostedStep start = steps.front();
    start.SetAngleState(AngleState::FirstAngleFree);
    return FreeAxis::Find(solver, start);
}

} // namespace

bool ShareTurns(PostedSteps& steps, const PoseSolver& solver)
{
    const auto axis = FindSharedAxis(steps, solver);
    if (!axis)
        return false;
    const RotaryAxis& limits = solver.GetMachine().GetRotaryAxes()[2];
    const auto [lowest, highest] = std::ranges::minmax(steps | std::views::transform(GetThirdAngle));
    // Where one shift is enough for all steps, the table needn't turn during the cuts.
    const bool fits = highest - lowest <= limits.maximum - limits.minimum;
    // The smallest shift that brings all angles within the limits. With limits of -180 and 180 and
    // angles from 100 to 250, 0 is clamped to between -280 and -70, so -70 gives 30 to 180.
    const double shift = fits ? std::clamp(0.0, limits.minimum - lowest, limits.maximum - highest) : 0;
    PostedSteps shared = steps;
    for (PostedStep& step : shared)
    {
        axis->TurnInsteadOfSaw(step, std::clamp(GetThirdAngle(step) + shift, limits.minimum, limits.maximum));
        if (ExceedsLinearLimits(step, solver.GetMachine(), LinearLimitTolerance))
            return false;
    }
    steps = std::move(shared);
    return true;
}

} // namespace post
