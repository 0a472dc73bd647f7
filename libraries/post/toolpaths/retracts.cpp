#include <post/toolpaths/retracts.h>

#include <post/kinematics/machinepoints.h>
#include <post/moves/limits.h>
#include <post/moves/retracting.h>
#include <post/moves/toolaxis.h>

#include <cadcam/values/tolerances.h>

#include <utility>

namespace post
{
namespace
{

/// Turns leave some rounding in the values of axes that can't move at all. It is no reason to draw the tool back
/// otherwise.
misc::vxAutoPointer<vxMachDef> LoosenLockedAxes(const vxMachDef& machine)
{
    const vxMachDef::Point& minimum = machine.GetLinearAxes().minimum;
    const vxMachDef::Point& maximum = machine.GetLinearAxes().maximum;
    const auto getPlay = [](double from, double to) { return from == to ? 1e-9 : 0; };
    const vxMachDef::Point play = {
        getPlay(minimum.x, maximum.x), getPlay(minimum.y, maximum.y), getPlay(minimum.z, maximum.z)};
    auto loosened = machine.Clone();
    loosened->SetTranslationLimits(minimum - play, maximum + play);
    return loosened;
}

misc::vxAutoPointer<vxPostedMove> RetractToLimits(const PostedStep& step, const PoseSolver& solver,
                                                  const vxMachDef& machine)
{
    const PostingSetup& setup = solver.GetSetup();
    const LinearAxes& axes = solver.GetMachine().GetLinearAxes();
    const bool isYLocked = axes.minimum.y == axes.maximum.y;
    auto retracted = RetractToMachineLimits(step, machine, setup.offset, setup.toolLength, {.ignoresY = isYLocked});
    if (isYLocked && axes.minimum.y != 0)
    {
        // An axis that is ignored comes back at 0.
        retracted->SetPoint({retracted->GetPoint().x, axes.minimum.y, retracted->GetPoint().z});
        retracted->SetToolpathPoint(vxMachDefUtils::GetToolpathPoint(
            machine, setup.offset, setup.toolLength, retracted->GetPoint(), std::as_const(*retracted).GetAngles()));
    }
    return retracted;
}

misc::vxAutoPointer<vxPostedMove> Retract(const PostedStep& step, const PoseSolver& solver)
{
    const auto machine = LoosenLockedAxes(solver.GetMachine());
    const PostingSetup& setup = solver.GetSetup();
    const vxQDLParam& parameters = setup.parameters;
    if (parameters.retractToolAtMaxEnable)
        return RetractToLimits(step, solver, *machine);
    auto retracted = ShiftAlongToolOrientation(
        step, *machine, setup.offset, setup.toolLength, parameters.retractDistForLargeAngleChange);
    if (step.IsRapid() && parameters.KeepsLinearLimits() && ExceedsLinearLimits(*retracted, *machine, cadcam::Rounding))
        return RetractToLimits(step, solver, *machine);
    return retracted;
}

} // namespace

PostedStep MakeRetract(const PostedStep& step, const PostedStep& next, vxPostedMove::Type type,
                       const PoseSolver& solver)
{
    PostedStep retracted(*Retract(step, solver), next.GetSource(), true);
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
