/*
 * Makes the step with which the tool leaves the part before axes turn and the one with which it is
 * back, and tells from the marks on two steps whether axes may turn between them.
 */
#include <post/toolpaths/drawingback.h>

#include <post/toolpaths/retracts.h>
#include <post/vxPostException.h>

#include <cadcam/values/tolerances.h>
#include <cadcam/values/vectors.h>

namespace post
{

bool LeadsThroughAir(const PostedStep& previous, const PostedStep& next) noexcept
{
    return previous.IsDrawnBack() && next.IsDrawnBack();
}

PostedStep DrawBack(const PostedStep& step, const PostedStep& next, const PoseSolver& solver)
{
    // A tool that is already away isn't drawn back once more. The step is repeated under the
    // source of the next move.
    if (step.IsDrawnBack())
    {
        PostedStep same(step, next.GetSource(), true);
        same.SetMoveType(vxPostedMove::RewindRetract);
        return same;
    }
    PostedStep retracted = MakeRetract(step, next, vxPostedMove::RewindRetract, solver);
    const vxQDLParam& parameters = solver.GetParameters();
    const bool isWanted = parameters.retractToolAtMaxEnable || parameters.retractDistForLargeAngleChange != 0;
    // A retract that was asked for but leaves the tip where it was has failed. Rapid steps may
    // stay, as may those for which the parameters ask no distance.
    if (isWanted && !step.IsRapid() &&
        GetLength(retracted.GetToolpathPoint() - step.GetToolpathPoint()) <= cadcam::Rounding)
        throw vxPostException(codes::NoRewinding);
    return retracted;
}

PostedStep MakeApproach(const PostedStep& step, const PostedStep& next)
{
    PostedStep approach(step, next.GetSource(), true);
    approach.SetMoveType(vxPostedMove::RewindApproach);
    approach.SetDrawnBack(step.IsDrawnBack());
    if (next.IsExtendedDataMissing() || approach.IsExtendedDataMissing())
        return approach;
    vxExtendedPostedMove data = approach.GetExtendedData();
    data.valueB = next.GetExtendedData().valueB;
    data.isInserted = true;
    approach.SetExtendedData(data);
    return approach;
}

} // namespace post
