/*
 * Searches for rotary turns with which the tool keeps its direction on the part while its tip goes
 * elsewhere. GetPresentAxes describes the machine to the pose solver with the present stand as
 * zero, so the angles that come back are turns from here and need no further subtraction. Each
 * pose then has to fit the travel, if need be after TurnIntoTravel has turned a free axis, and its
 * angles are brought between the limits. A misc::vxException on the way gives an empty list, just
 * as a machine without usable rotary axes does.
 */
#include <rovan/shell/position/otherangles.h>

#include <rovan/machine/model/mkdAxis.h>
#include <rovan/machine/posting/machineaxes.h>
#include <rovan/machine/posting/postingmachines.h>

#include <post/builders/choosing.h>
#include <post/kinematics/angles.h>
#include <post/toolpaths/FreeAxis.h>

#include <cadcam/toolpath/vx6axMove.h>
#include <cadcam/values/vectors.h>

#include <algorithm>

namespace shell
{
namespace
{

using Matrix = post::vxMachDef::Matrix;
using Point = PostingAxes::Point;

/// Posting sees the machine from where it stands now, with all its axes at 0 there. So their lines hold whatever else
/// turns or moves them, such as an axis that the operation leaves alone.
PostingAxes GetPresentAxes(const Core& core, const MachineEnds& ends)
{
    const rovan::vxRovanMachDef& machine = *core.machine.GetMachineDefinition();
    const auto find = [&](const misc::vxstring& name)
    { return rovan::vxRovanMachDef::GetObject<rovan::mkdAxis>(name, machine.GetNameMap()); };
    const auto setLimits = [](const rovan::mkdAxis& axis, auto& limits)
    {
        constexpr double Tolerance = 0.01; // of places that come as floats
        // Limits count from the present value: an axis at 30 that may go from -10 to 100 gets -40
        // to 70, each widened by the tolerance. The comparison with 0 keeps the present stand
        // allowed: at 105 the upper limit would be -5, and becomes 0.
        limits.minimum = std::min(axis.GetMinValue() - axis.GetValue(), 0.0) - Tolerance;
        limits.maximum = std::max(axis.GetMaxValue() - axis.GetValue(), 0.0) + Tolerance;
    };

    PostingAxes axes = DetectAxes(machine, ends);
    for (PostingAxes::Linear& linear : axes.linear)
    {
        const auto axis = find(linear.name);
        const Point direction(axis->GetTransformedDirection());
        // An axis that carries the part moves the tool the other way relative to it, hence the
        // sign.
        linear.direction = linear.position == PostingAxes::Position::Head ? direction : -direction;
        setLimits(*axis, linear);
    }
    const Core::Operation* const operation = core.position.operation;
    std::erase_if(axes.rotary,
                  [&](const PostingAxes::Rotary& rotary)
                  {
                      const bool stepsOnly = !find(rotary.name)->GetValueValidator().IsNull(); // as turrets do
                      // Without a current operation, no axis is left out for its sake.
                      return stepsOnly || (operation != nullptr && !operation->HasAxis(rotary.name));
                  });
    for (PostingAxes::Rotary& rotary : axes.rotary)
    {
        const auto axis = find(rotary.name);
        // Direction and point are both taken to where the axis stands now; with only one of them,
        // the line would mix two stands of the machine.
        rotary.axis.direction = Point(axis->GetTransformedDirection());
        rotary.axis.point.Transform(Matrix(axis->GetTransform()));
        setLimits(*axis, rotary.axis);
    }
    // Both see only the axes that are left, with their present lines.
    FindCarriers(machine, axes);
    RelatePointsInHead(axes);
    return axes;
}

/// An axis that may stand anywhere, such as a table below an upright tool, turns no further than it has to.
bool TurnIntoTravel(post::PostedStep& step, const post::PoseSolver& solver)
{
    // Refers to the step, so each call judges it as the last turn has left it.
    const auto isInside = [&] { return post::IsWithinLimits(step, solver.GetMachine(), solver.GetParameters()); };
    const auto free = post::FreeAxis::Find(solver, step, true);
    // Nothing can be varied then, so the pose fits as it is or not at all.
    if (!free)
        return isInside();
    // Tries whole degrees as 0, 1, -1, 2, -2 and so on. The step is left as it was at the first
    // fit, since the caller reads its angles afterwards.
    for (int angle = 0; angle <= 180; ++angle)
        for (const int turn : {angle, -angle})
        {
            free->Turn(step, turn);
            if (isInside())
                return true;
        }
    return false;
}

} // namespace

std::vector<Turns> FindOtherAngles(const Core& core, const misc::vxstring& tool, const misc::vxstring& workpiece,
                                   const Point& tip)
try
{
    const PostingAxes axes = GetPresentAxes(core, {tool, workpiece});
    if (axes.rotary.empty())
        return {};
    const auto place = misc::MakeAutoPointer<Matrix>(core.processor.GetObjectTransform(tool));
    const Point direction = cadcam::GetNormalized(Point{(*place)[2], (*place)[6], (*place)[10]});
    PostingMachineRequest request{
        .units = core.machine.GetUnits(), .spindleDirection = direction, .transforms = {.tool = place}};
    if (axes.rotary.size() == 3) // then the tool can keep its side, too, as a saw has to
    {
        request.mode = post::vxMachDef::Contour;
        // The tool's z axis crossed with its x axis gives its y axis, square to the spindle
        // direction.
        request.sawDirection = cadcam::GetNormalized(Cross(direction, Point{(*place)[0], (*place)[4], (*place)[8]}));
    }
    const cadcam::vx6axMove move(cadcam::vxCNCMove(tip, direction), request.sawDirection.value_or(Point()));
    post::PostingSetup setup{.parameters = post::vxQDLParam(request.units)};
    setup.parameters.machineLimits = post::vxQDLParam::AllLimits;
    const auto solver = post::MakePoseSolver(*MakePostingMachine(axes, request), setup);

    std::vector<Turns> found;
    // Zero is the present stand, so preferring angles near zero means preferring short turns.
    for (post::PostedStep& step : solver->Solve(move, {}, {.prefersNearestToZero = true}))
    {
        if (!TurnIntoTravel(step, *solver))
            continue;
        Turns& turns = found.emplace_back();
        for (std::size_t index = 0; index < axes.rotary.size(); ++index)
        {
            const auto& [name, axis, position] = axes.rotary[index];
            // The angles come in the order of axes.rotary. One that is a full turn off is still
            // the same direction: 350 can become -10 where the limits are -40 and 70.
            turns.emplace_back(name, post::BringAngleIntoRange(step.GetAngles()[index], axis.minimum, axis.maximum));
        }
    }
    return found;
}
catch (const misc::vxException&) // posting can't work with these axes
{
    // For MoveToolTo that means no other angles to try, so it reports the place as out of reach.
    return {};
}

} // namespace shell
