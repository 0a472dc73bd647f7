/*
 * Lets a toolpath be planned as if an axis that lacks a tiny part of a full turn could go all the
 * way round, and afterwards takes the angles back within the real limits. CloseTurns gives a
 * solver for a widened copy of the machine. LeaveGaps has to get the solver with the limits as
 * they were, since it finds no gap in the widened ones.
 */
#include <post/toolpaths/closedturns.h>

#include <cadcam/values/tolerances.h>

#include <algorithm>
#include <cmath>
#include <utility>

namespace post
{
namespace
{

using AngleMode = PostingSetup::AngleMode;

bool HasGap(const RotaryAxis& axis, const vxQDLParam& parameters) noexcept
{
    // Limits of 0 and 359.999 leave a gap of 0.001, which counts if the pole tolerance is no
    // smaller. An axis with a full turn or more gets zero or less here and has no gap.
    const double gap = axis.minimum + 360 - axis.maximum;
    return gap > 0 && gap <= parameters.GetPoleAngleTolDegree() + cadcam::Rounding;
}

/// Whether all that the axis can do lies in the turn in which its angles are given out.
bool LiesInTurn(const RotaryAxis& axis, AngleMode mode) noexcept
{
    return (mode == AngleMode::From0To360 && axis.minimum >= 0 && axis.maximum < 360) ||
           (mode == AngleMode::From180To180 && axis.minimum > -180 && axis.maximum <= 180);
}

/// Has an axis stand elsewhere, with the tip of the tool where it is.
template <class GetAngle>
void TurnSteps(PostedSteps& steps, std::size_t axis, const PoseSolver& solver, const GetAngle& getAngle)
{
    for (PostedStep& step : steps)
    {
        const double angle = getAngle(std::as_const(step).GetAngles()[axis]);
        if (std::exchange(step.GetAngles()[axis], angle) == angle)
            continue;
        if (step.IsDrawnBack())
            solver.TurnAtRest(step, step.GetAngles());
        else
            solver.SetAngles(step, step.GetAngles());
    }
}

} // namespace

misc::vxAutoPointer<const PoseSolver> CloseTurns(const PoseSolver& solver)
{
    if (!solver.GetParameters().KeepsRotaryLimits())
        return {};
    const auto machine = solver.GetMachine().Clone();
    PostingSetup setup = solver.GetSetup();
    for (std::size_t index = 0; index < machine->GetRotaryAxes().size(); ++index)
    {
        RotaryAxis& axis = machine->GetRotaryAxes()[index];
        // Has to come before the maximum is widened: 0 to 359.999 lies in the turn from 0 to 360,
        // but 0 to 360 would fail the test.
        if (LiesInTurn(axis, setup.angleModes[index]))
            setup.angleModes[index] = AngleMode::AsComputed;
        if (HasGap(axis, setup.parameters))
            axis.maximum = axis.minimum + 360;
    }
    const bool isSame = setup.angleModes == solver.GetSetup().angleModes &&
                        std::ranges::equal(machine->GetRotaryAxes(), solver.GetMachine().GetRotaryAxes());
    return isSame ? nullptr : MakePoseSolver(*machine, setup);
}

void LeaveGaps(PostedSteps& steps, const PoseSolver& solver)
{
    const auto axes = solver.GetMachine().GetRotaryAxes();
    for (std::size_t index = 0; index < axes.size(); ++index)
    {
        // With limits of 0 and 359.999, angles of 359.9995 and 360 become 359.999, while 400 is
        // beyond the gap and stays.
        const double end = axes[index].minimum + 360 + solver.GetParameters().angleTolForMachineLimits;
        if (HasGap(axes[index], solver.GetParameters()))
            TurnSteps(steps,
                      index,
                      solver,
                      [&](double angle)
                      { return angle <= axes[index].maximum || angle > end ? angle : axes[index].maximum; });
    }
}

} // namespace post
