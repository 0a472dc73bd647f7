#include <post/toolpaths/keeplimits.h>

#include <post/moves/limits.h>
#include <post/vxPostException.h>

#include <cadcam/values/tolerances.h>

namespace post
{

bool KeepRotaryLimits(PostedSteps& steps, const PoseSolver& solver)
{
    const double tolerance = solver.GetParameters().angleTolForMachineLimits;
    return std::ranges::none_of(
        steps, [&](const PostedStep& step) { return ExceedsRotaryLimits(step, solver.GetMachine(), tolerance); });
}

void CheckLimits(const PostedSteps& steps, const PoseSolver& solver)
{
    const vxQDLParam& parameters = solver.GetParameters();
    if (parameters.machineLimits > vxQDLParam::AllLimits)
        throw vxPostException(codes::UnknownMachineLimits);
    for (const PostedStep& step : steps)
    {
        vxAxisLimitsRecord record;
        const bool isOutside =
            (parameters.KeepsLinearLimits() && CheckLinearLimits(step, solver.GetMachine(), cadcam::Rounding, record)) |
            (parameters.KeepsRotaryLimits() &&
             CheckRotaryLimits(step, solver.GetMachine(), parameters.angleTolForMachineLimits, record));
        if (isOutside)
            ThrowMachineLimitsError(record, solver.GetMachine());
    }
}

} // namespace post
