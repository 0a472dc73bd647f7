#include <post/toolpaths/insertedmoves.h>

#include <post/kinematics/angles.h>

#include <cadcam/values/vectors.h>

#include <algorithm>
#include <cmath>

namespace post
{
namespace
{

/// As many steps as keep each way shorter than the longest one. One that isn't a positive number counts as switched
/// off.
std::size_t CountSteps(double way, double longest)
{
    if (!std::isfinite(longest) || longest <= 0 || way <= longest)
        return 0;
    return static_cast<std::size_t>(way / longest) + 1;
}

} // namespace

PostedStep MakeStepBetween(const PostedStep& previous, const PostedStep& next, double part, const PoseSolver& solver)
{
    PostedStep step(next, next.GetSource(), true);
    step.SetToolpathPoint((1 - part) * previous.GetToolpathPoint() + part * next.GetToolpathPoint());
    for (std::size_t axis = 0; axis < step.GetAngles().size(); ++axis)
        step.GetAngles()[axis] = BlendAngles(previous.GetAngles()[axis], 1 - part, next.GetAngles()[axis], part);
    if (step.GetAngles().empty())
        solver.SetAngles(step, step.GetAngles());
    else
        solver.TurnTool(step, step.GetAngles());
    return step;
}

void AddStepsBetween(const PostedStep& previous, const PostedStep& next, const PoseSolver& solver, PostedSteps& steps)
{
    const vxQDLParam& parameters = solver.GetParameters();
    const bool isRapid = next.IsRapid();
    const double distance =
        isRapid ? (parameters.interpolationRapidRateDistEnable ? parameters.interpolationRapidRateDist : 0)
                : (parameters.interpolationDistEnable ? parameters.interpolationDist : 0);
    const std::size_t count = CountSteps(GetLength(next.GetToolpathPoint() - previous.GetToolpathPoint()), distance);
    for (std::size_t index = 1; index <= count; ++index)
        steps.push_back(
            MakeStepBetween(previous, next, static_cast<double>(index) / static_cast<double>(count + 1), solver));
}

} // namespace post
