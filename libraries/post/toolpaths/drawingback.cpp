#include <post/toolpaths/drawingback.h>

#include <post/toolpaths/retracts.h>
#include <post/vxPostException.h>

#include <cadcam/values/tolerances.h>
#include <cadcam/values/vectors.h>

namespace post
{
namespace
{

/// Whether posting has drawn the tool back here.
bool IsDrawnBack(const PostedStep& step) noexcept
{
    using enum vxPostedMove::Type;
    const auto type = step.GetMoveType();
    return step.IsInserted() && (type == Retract || type == ConnectionInClearanceArea || type == RewindRetract);
}

} // namespace

bool LeadsThroughAir(const PostedStep& previous, const PostedStep& next) noexcept
{
    return IsDrawnBack(previous) && IsDrawnBack(next);
}

PostedStep DrawBack(const PostedStep& step, const PostedStep& next, const PoseSolver& solver)
{
    if (IsDrawnBack(step))
    {
        PostedStep same(step, next.GetSource(), true);
        same.SetMoveType(vxPostedMove::RewindRetract);
        return same;
    }
    PostedStep retracted = MakeRetract(step, next, vxPostedMove::RewindRetract, solver);
    const vxQDLParam& parameters = solver.GetParameters();
    const bool isWanted = parameters.retractToolAtMaxEnable || parameters.retractDistForLargeAngleChange != 0;
    if (isWanted && GetLength(retracted.GetToolpathPoint() - step.GetToolpathPoint()) <= cadcam::Rounding)
        throw vxPostException(codes::NoRewinding);
    return retracted;
}

PostedStep MakeApproach(const PostedStep& step, const PostedStep& next)
{
    PostedStep approach(step, next.GetSource(), true);
    approach.SetMoveType(vxPostedMove::RewindApproach);
    if (next.IsExtendedDataMissing() || approach.IsExtendedDataMissing())
        return approach;
    vxExtendedPostedMove data = approach.GetExtendedData();
    data.valueB = next.GetExtendedData().valueB;
    data.isInserted = true;
    approach.SetExtendedData(data);
    return approach;
}

} // namespace post
