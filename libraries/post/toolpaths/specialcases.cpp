#include <post/toolpaths/specialcases.h>

#include <post/toolpaths/finishing.h>
#include <post/toolpaths/headandtable.h>
#include <post/toolpaths/keeplimits.h>
#include <post/toolpaths/sequence.h>
#include <post/toolpaths/turning.h>
#include <post/vxPostException.h>

#include <misc/numbers/angles.h>

#include <algorithm>

namespace post
{
namespace
{

/// A head that stands still, with a tool on a table that turns. A third axis, which always stands still, doesn't count.
bool HasTurret(const vxMachDef& machine)
{
    const auto type = machine.GetMachineType();
    const auto positions = machine.GetPositions();
    if ((type != vxMachDef::FiveAxis && type != vxMachDef::SixAxis) || positions[0] == positions[1])
        return false;
    return machine.GetRotaryAxes()[positions[0] == RotaryAxis::Position::Head ? 0 : 1].IsLocked();
}

/// Such toolpaths, and saws that other machines guide, say themselves how a free axis stands.
bool FollowsCuts(const SourceMoves& sources, const vxMachDef& machine)
{
    return machine.GetDynamicDirection() ||
           (machine.GetMachineType() != vxMachDef::ChainSaw && GetSawDirection(*sources.moves.front().move));
}

PostedSteps PostWithOneAxis(const SourceMoves& sources, const PoseSolver& solver)
{
    if (auto steps = PostAlongFreeAxis(sources, solver))
        return std::move(*steps);
    PostedSteps steps = PostInOrder(sources, solver);
    UnwindAngles(steps);
    RetractAtLargeTurns(steps, solver);
    return steps;
}

/// Angles are found for any direction, also where an axis would have to leave the only angle that it has.
void CheckLockedAxes(const PostedSteps& steps, const PoseSolver& solver)
{
    const auto axes = solver.GetMachine().GetRotaryAxes();
    const double tolerance = solver.GetParameters().GetPoleAngleTolDegree();
    for (const PostedStep& step : steps)
        for (std::size_t index = 0; index < axes.size(); ++index)
            if (axes[index].IsLocked() && misc::AngleDistance(step.GetAngles()[index], axes[index].minimum) > tolerance)
                throw vxPostException(codes::UnfitToolpath);
}

/// A turret holds its tool in one direction, so it is the toolpath that doesn't fit. That of a lathe tool only moves
/// slides, which have to reach it.
PostedSteps PostWithTurret(const SourceMoves& sources, const PoseSolver& solver, bool hasLatheTool)
try
{
    PostedSteps steps = hasLatheTool ? PostTurning(sources, solver) : PostWithOneAxis(sources, solver);
    CheckLockedAxes(steps, solver);
    (void)KeepRotaryLimits(steps, solver);
    CheckLimits(steps, solver);
    return steps;
}
catch (const vxPostException& error)
{
    const auto code = error.GetErrorCode();
    if (code != codes::UnsupportedMovement && code != codes::NotInTurningPlane &&
        (code != codes::LimitsExceeded || hasLatheTool))
        throw;
    throw vxPostException(codes::UnfitToolpath, &error);
}

} // namespace

std::optional<PostedSteps> PostSpecially(const SourceMoves& sources, const PoseSolver& solver,
                                         const ToolpathOptions& options)
{
    const vxMachDef& machine = solver.GetMachine();
    const bool followsCuts = FollowsCuts(sources, machine);
    if (HasTurret(machine) && !followsCuts)
        return PostWithTurret(sources, solver, options.hasLatheTool);
    if (options.hasLatheTool)
    {
        PostedSteps steps = PostTurning(sources, solver);
        (void)KeepRotaryLimits(steps, solver);
        if (!solver.GetParameters().KeepsRotaryLimits()) // whose check tells it, too
            CheckLockedAxes(steps, solver);
        return steps;
    }
    if (solver.GetParameters().poleHandling == vxQDLParam::ForceHeadAndTableRotation && !followsCuts)
        return PostAlongFreeAxis(sources, solver);
    return {};
}

} // namespace post
