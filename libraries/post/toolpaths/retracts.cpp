/*
 * Builds the steps that take the tool clear of the part. MakeRetract lets the solver set the
 * tool's angles, then moves the step to the machine limits or by retractDistForLargeAngleChange,
 * and MarkInserted ties the result to the move it leads to. MakeWayAround joins two such steps.
 */
#include <post/toolpaths/retracts.h>

#include <post/moves/retracting.h>
#include <post/moves/toolaxis.h>

namespace post
{

PostedStep MakeRetract(const PostedStep& step, const PostedStep& next, vxPostedMove::Type type,
                       const PoseSolver& solver)
{
    const vxMachDef& machine = solver.GetMachine();
    const PostingSetup& setup = solver.GetSetup();
    const LinearAxes& axes = machine.GetLinearAxes();
    PostedStep start = step;
    solver.TurnTool(start, step.GetAngles()); // near a pole, the tool stands a little otherwise than the toolpath says
    // A Y axis whose minimum equals its maximum has no travel, so the way to the limits is asked
    // to ignore it.
    const auto retract =
        setup.parameters.retractToolAtMaxEnable
            ? RetractToMachineLimits(
                  start, machine, setup.offset, setup.toolLength, {.ignoresY = axes.minimum.y == axes.maximum.y})
            : ShiftAlongToolOrientation(
                  start, machine, setup.offset, setup.toolLength, setup.parameters.retractDistForLargeAngleChange);
    PostedStep retracted(*retract, next.GetSource(), true);
    retracted.SetMoveType(type);
    retracted.SetHelixFitInfo({});
    MarkInserted(retracted, next);
    return retracted;
}

PostedSteps MakeWayAround(const PostedStep& step, const PostedStep& next, const PoseSolver& solver)
{
    // The second call passes next twice, so its position comes from there too. The list ends over
    // next, without next itself.
    return {MakeRetract(step, next, vxPostedMove::Retract, solver),
            MakeRetract(next, next, vxPostedMove::ConnectionInClearanceArea, solver)};
}

bool CanRetract(const vxQDLParam& parameters) noexcept
{
    return parameters.retractToolAtMaxEnable || parameters.retractDistForLargeAngleChange > 0;
}

void MarkInserted(PostedStep& step, const PostedStep& next)
{
    // Both steps need the data, since valueB is copied from next; otherwise step stays unmarked.
    if (next.IsExtendedDataMissing() || step.IsExtendedDataMissing())
        return;
    vxExtendedPostedMove data = step.GetExtendedData();
    data.valueB = next.GetExtendedData().valueB;
    data.isInserted = true;
    step.SetExtendedData(data);
}

} // namespace post
