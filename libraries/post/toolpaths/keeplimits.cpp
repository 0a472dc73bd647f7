/*
 * Brings rotary angles of posted steps into the travel of their axes, and reports what still lies
 * outside. Each axis is tried in order: left alone if it fits, then shifted as a whole, then
 * rewound on the way if the parameters allow it. The first stage changes the steps and tells by
 * its result whether that was enough, so that a caller can try another start. The second changes
 * nothing and throws, so it has to come after the angles are final.
 */
#include <post/toolpaths/keeplimits.h>

#include <post/moves/limits.h>
#include <post/toolpaths/AngleRange.h>
#include <post/toolpaths/finishing.h>
#include <post/toolpaths/retracts.h>
#include <post/toolpaths/rewinding.h>
#include <post/toolpaths/sharedturns.h>
#include <post/vxPostException.h>

namespace post
{
namespace
{

/// Whether all angles of an axis lie within its limits, as they are given out.
bool IsAxisInside(const PostedSteps& steps, std::size_t axis, const PoseSolver& solver)
{
    const AngleRange travel = GetTravel(solver, axis);
    const auto mode = solver.GetSetup().angleModes[axis];
    const auto isInside = [&](const PostedStep& step)
    { return travel.Holds(ApplyAngleMode(step.GetAngles()[axis], mode)); };
    return std::ranges::all_of(steps, isInside);
}

void KeepLimitsOfAxis(PostedSteps& steps, std::size_t axis, const PoseSolver& solver)
{
    // Angles that are given out in a certain turn can't be shifted by others.
    if (IsAxisInside(steps, axis, solver) || solver.GetSetup().angleModes[axis] != PostingSetup::AngleMode::AsComputed)
        return;
    const AngleRange travel = GetTravel(solver, axis);
    const AngleRange angles = GetAngles(steps, axis);
    // One shift for all steps keeps the turns between them as they are. With a travel of -180 to
    // 180, angles from 200 to 300 fit after -360, as -160 to -60; angles from -100 to 300 span 400
    // degrees, so no shift can help.
    const double shift = travel.GetLowestShift(angles);
    if (travel.Holds(angles.Shift(shift)))
        for (PostedStep& step : steps)
            step.GetAngles()[axis] += shift;
    else if (solver.GetParameters().retractAndRewindEnable)
        RewindAxis(steps, axis, solver);
}

/// Whether a rotary axis could be turned back, if only the tool were drawn back for it.
bool LacksRetract(const vxAxisLimitsRecord& record, const PoseSolver& solver)
{
    if (!solver.GetParameters().retractAndRewindEnable || CanRetract(solver.GetParameters()))
        return false;
    const auto axes = solver.GetMachine().GetRotaryAxes();
    // The rotary axes follow three others in the record. With less than a whole turn of travel,
    // such as 0 to 300, no angle has a second place to turn back to.
    for (std::size_t index = 0; index < axes.size(); ++index)
        if (!record.axes[3 + index].IsInside() && axes[index].maximum - axes[index].minimum >= WholeTurn)
            return true;
    return false;
}

} // namespace

bool KeepRotaryLimits(PostedSteps& steps, const PoseSolver& solver)
try
{
    if (!solver.GetParameters().KeepsRotaryLimits())
        return true;
    constexpr std::size_t SawAxis = 2;
    const std::size_t count = solver.GetMachine().GetRotaryAxes().size();
    // Comes before the loop, which then works on the shared angles and judges them itself; hence
    // the result is dropped.
    if (solver.GetMachine().GetMachineType() == vxMachDef::ChainSaw && !IsAxisInside(steps, SawAxis, solver))
        (void)ShareTurns(steps, solver);
    bool areInside = true;
    for (std::size_t axis = 0; axis < count; ++axis)
    {
        // Runs even after an earlier axis has failed, so that the others are still brought inside.
        KeepLimitsOfAxis(steps, axis, solver);
        areInside = areInside && IsAxisInside(steps, axis, solver);
    }
    return areInside;
}
catch (const vxPostException& error)
{
    // Counts as limits not kept. Shifts already made to earlier axes stay in the steps.
    if (error.GetErrorCode() != codes::NoRewinding)
        throw;
    return false;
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
        // Unlike ||, this never skips the call, so the record takes in every step before anything
        // is thrown.
        if (parameters.KeepsLinearLimits())
            isOutside |= CheckLinearLimits(step, solver.GetMachine(), LinearLimitTolerance, record);
        if (parameters.KeepsRotaryLimits())
            isOutside |= CheckRotaryLimits(step, solver.GetMachine(), parameters.angleTolForMachineLimits, record);
    }
    if (isOutside)
        ThrowMachineLimitsError(record,
                                solver.GetMachine(),
                                LacksRetract(record, solver)
                                    ? u"\n\nTo turn a rotary axis back, the tool has to be drawn back: set "
                                      u"retract_dist_for_large_angle_change or retract_tool_at_max_enable."
                                    : u"");
}

} // namespace post
