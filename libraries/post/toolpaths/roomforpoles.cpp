/*
 * Searches for one angle of a rotary axis at which a whole run of steps keeps the machine limits.
 * FindAngleWithinLimits tries angles ever further from the wanted one and has IsWithinLimits test
 * each against the steps.
 */
#include <post/toolpaths/roomforpoles.h>

#include <post/moves/limits.h>

#include <cadcam/values/tolerances.h>

#include <algorithm>

namespace post
{
namespace
{

// Takes the step by value, so that a trial angle never reaches the caller's steps.
bool IsWithinLimits(PostedStep step, std::size_t axis, double angle, const PoseSolver& solver)
{
    const vxMachDef& machine = solver.GetMachine();
    const vxQDLParam& parameters = solver.GetParameters();
    step.GetAngles()[axis] = angle;
    solver.SetAngles(step, step.GetAngles());
    return !ExceedsLinearLimits(step, machine, cadcam::Rounding) &&
           !(parameters.KeepsRotaryLimits() &&
             ExceedsRotaryLimitsModulo(step, machine, parameters.angleTolForMachineLimits));
}

} // namespace

std::optional<double> FindAngleWithinLimits(std::span<const PostedStep> steps, std::size_t axis, double angle,
                                            const PoseSolver& solver)
{
    std::size_t narrowest = 0; // where one angle has failed, the next one is likely to
    const auto fits = [&](double at)
    {
        const auto isInside = [&](const PostedStep& step) { return IsWithinLimits(step, axis, at, solver); };
        // Reads a step before any search, so steps must not be empty.
        if (!isInside(steps[narrowest]))
            return false;
        const auto outside = std::ranges::find_if_not(steps, isInside);
        narrowest = outside == steps.end() ? 0 : static_cast<std::size_t>(outside - steps.begin());
        return outside == steps.end();
    };
    // From 30 it tries 30, 31, 29, 32, 28 and so on up to 210 and -150, which covers the circle.
    // The result is empty if none fits.
    for (int way = 0; way <= 180; ++way)
        for (const double at : {angle + way, angle - way})
            if (fits(at))
                return at;
    return {};
}

} // namespace post
