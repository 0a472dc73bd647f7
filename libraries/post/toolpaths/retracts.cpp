#include <post/toolpaths/retracts.h>

#include <post/moves/limits.h>
#include <post/moves/retracting.h>
#include <post/moves/toolaxis.h>

#include <cadcam/values/tolerances.h>

namespace post
{
namespace
{

misc::vxAutoPointer<vxPostedMove> Retract(const PostedStep& step, const PoseSolver& solver, double times)
{
    const vxMachDef& machine = solver.GetMachine();
    const PostingSetup& setup = solver.GetSetup();
    const vxQDLParam& parameters = setup.parameters;
    const auto retractToLimits = [&]
    {
        const LinearAxes& axes = machine.GetLinearAxes();
        return RetractToMachineLimits(
            step, machine, setup.offset, setup.toolLength, {.ignoresY = axes.minimum.y == axes.maximum.y});
    };
    if (parameters.retractToolAtMaxEnable)
        return retractToLimits();
    auto retracted = ShiftAlongToolOrientation(
        step, machine, setup.offset, setup.toolLength, times * parameters.retractDistForLargeAngleChange);
    if (parameters.KeepsLinearLimits() && ExceedsLinearLimits(*retracted, machine, cadcam::Rounding))
        return retractToLimits();
    return retracted;
}

} // namespace

PostedStep MakeRetract(const PostedStep& step, const PostedStep& next, vxPostedMove::Type type,
                       const PoseSolver& solver, double times)
{
    PostedStep retracted(*Retract(step, solver, times), next.GetSource(), true);
    retracted.SetMoveType(type);
    retracted.SetDrawnBack(true);
    retracted.SetHelixFitInfo({});
    if (!next.IsExtendedDataMissing() && !retracted.IsExtendedDataMissing())
    {
        vxExtendedPostedMove data = retracted.GetExtendedData();
        data.valueB = next.GetExtendedData().valueB;
        data.isInserted = true;
        retracted.SetExtendedData(data);
    }
    return retracted;
}

} // namespace post
