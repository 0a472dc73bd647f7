#include <post/toolpaths/keeplimits.h>

#include <post/moves/limits.h>
#include <post/toolpaths/finishing.h>
#include <post/toolpaths/rewinding.h>
#include <post/toolpaths/sharedturns.h>
#include <post/vxPostException.h>

#include <cadcam/values/tolerances.h>

namespace post
{
namespace
{

/// Whether all angles of an axis lie within its limits, as they are given out.
bool IsAxisInside(const PostedSteps& steps, std::size_t axis, const PoseSolver& solver)
{
    const RotaryAxis& limits = solver.GetMachine().GetRotaryAxes()[axis];
    const double tolerance = solver.GetParameters().angleTolForMachineLimits;
    const auto mode = solver.GetSetup().angleModes[axis];
    return std::ranges::all_of(steps,
                               [&](const PostedStep& step)
                               {
                                   const double angle = ApplyAngleMode(step.GetAngles()[axis], mode);
                                   return angle >= limits.minimum - tolerance && angle <= limits.maximum + tolerance;
                               });
}

bool KeepLimitsOfAxis(PostedSteps& steps, std::size_t axis, const PoseSolver& solver)
{
    if (IsAxisInside(steps, axis, solver))
        return true;
    // Angles that are given out in a certain turn can't be shifted by others.
    if (solver.GetSetup().angleModes[axis] != PostingSetup::AngleMode::AsComputed)
        return false;
    const auto stretches = PlanTurns(steps, axis, solver);
    if (!stretches || (stretches->size() > 1 && !solver.GetParameters().retractAndRewindEnable))
        return false;
    AddTurns(steps, axis, *stretches, solver);
    return true;
}

} // namespace

bool KeepRotaryLimits(PostedSteps& steps, const PoseSolver& solver)
{
    // Where whole turns don't help a saw, its table may.
    constexpr std::size_t SawAxis = 2;
    const bool hasSaw = solver.GetMachine().GetMachineType() == vxMachDef::ChainSaw;
    if (hasSaw && !IsAxisInside(steps, SawAxis, solver) && !PlanTurns(steps, SawAxis, solver) &&
        !ShareTurns(steps, solver))
        return false;
    for (std::size_t axis = 0; axis < solver.GetMachine().GetRotaryAxes().size(); ++axis)
        if (!KeepLimitsOfAxis(steps, axis, solver))
            return false;
    return true;
}

bool TryRotaryLimits(PostedSteps& steps, const PoseSolver& solver)
{
    if (!solver.GetParameters().KeepsRotaryLimits())
        return true;
    try
    {
        return KeepRotaryLimits(steps, solver);
    }
    catch (const vxPostException& error)
    {
        if (error.GetErrorCode() != codes::NoRewinding)
            throw;
        return false;
    }
}

void CheckLimits(const PostedSteps& steps, const PoseSolver& solver)
{
    const vxQDLParam& parameters = solver.GetParameters();
    if (parameters.machineLimits > vxQDLParam::AllLimits)
        throw vxPostException(codes::UnknownMachineLimits);
    vxAxisLimitsRecord record;
    bool isOutside = false;
    for (const PostedStep& step : steps)
    {
        if (parameters.KeepsLinearLimits())
            isOutside |= CheckLinearLimits(step, solver.GetMachine(), cadcam::Rounding, record);
        if (parameters.KeepsRotaryLimits())
            isOutside |= CheckRotaryLimits(step, solver.GetMachine(), parameters.angleTolForMachineLimits, record);
    }
    if (isOutside)
        ThrowMachineLimitsError(record, solver.GetMachine());
}

} // namespace post
