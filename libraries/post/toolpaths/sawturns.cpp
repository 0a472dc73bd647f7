/*
 * Turns the first rotary axis so that the path runs in the machine's fixed saw direction.
 * TurnPathToSaw checks that machine and toolpath allow it, finds an angle for each step, sets
 * these angles, and only then fills the larger turns between neighbours with added steps.
 */
#include <post/toolpaths/sawturns.h>

#include <post/machines/vx5axMachDef.h>
#include <post/toolpaths/insertedmoves.h>
#include <post/toolpaths/insertsteps.h>

#include <cadcam/values/vectors.h>

#include <misc/numbers/angles.h>

#include <cmath>
#include <optional>

namespace post
{
namespace
{

using Point = vxMachDef::Point;

bool CanTurnPath(const PostedSteps& steps, const vxMachDef& machine)
{
    if (!machine.GetDynamicDirection() || machine.GetMachineType() != vxMachDef::FiveAxis)
        return false;
    const auto type = static_cast<const vx5axMachDef&>(machine).GetRotationType();
    if (type != vx5axMachDef::TableHead && type != vx5axMachDef::TableTable)
        return false;
    const Point& axis = machine.GetRotaryAxes()[0].direction;
    constexpr double Tilted = 1e-6; // the sine of an angle
    // A tool that points against the axis passes as well, since the cross product vanishes there
    // too.
    return std::ranges::all_of(
        steps, [&](const PostedStep& step) { return GetLength(Cross(step.GetToolOrientation(), axis)) <= Tilted; });
}

/// The angles of the table at which the path leads on from each step in the direction of the saw.
std::vector<std::optional<double>> FindTableAngles(const PostedSteps& steps, const vxMachDef& machine)
{
    constexpr double ShortestWay = 1e-6; // below it lies what rounding leaves of a way along the tool
    const Point& axis = machine.GetRotaryAxes()[0].direction;
    const Point saw = cadcam::GetNormalized(*machine.GetDynamicDirection());
    std::vector<std::optional<double>> angles(steps.size());
    // Runs backwards so that a step without a way across the axis can take the angle of the one
    // after it, as a plunge does from its cut. The last step has no way onward and stays empty.
    // There must be at least one step, or size() - 1 would wrap around.
    for (std::size_t index = steps.size() - 1; index-- > 0;)
    {
        const Point way = steps[index + 1].GetToolpathPoint() - steps[index].GetToolpathPoint();
        const Point across = way - Dot(way, axis) * axis;
        angles[index] = angles[index + 1];
        // The angle turns across onto the saw about the axis. With the axis at (0, 0, 1) and the
        // saw at (1, 0, 0), a way along (0, 1, 0) gives atan2(-1, 0), so -90 degrees.
        if (GetLength(across) > ShortestWay)
            angles[index] = misc::DegreesPerRadian * std::atan2(Dot(Cross(across, saw), axis), Dot(across, saw));
    }
    return angles;
}

void TurnTable(PostedStep& step, double angle, const PoseSolver& solver)
{
    solver.SetAngles(step, std::array{angle, step.GetAngles()[1]});
    step.SetAngleState(AngleState::Determined);
    step.SetPole(AngleState::Determined); // the saw wants it there
}

/// The saw stays in its cut up to the corner.
void AddTurns(const PostedStep& previous, const PostedStep& step, const PoseSolver& solver, PostedSteps& inserted)
{
    const double longest = GetLongestWays(solver.GetParameters(), step.IsRapid()).turn;
    const double start = previous.GetAngles()[0];
    double turn = step.GetAngles()[0] - start;
    // Takes the shorter way round: from 170 to -170 the difference of -340 becomes 20.
    misc::NormalizeAngle180(turn);
    if (std::abs(turn) <= longest)
        return;
    const auto count = static_cast<double>(CheckStepCount(std::ceil(std::abs(turn) / longest)));
    // For a turn of 20 from 170 with longest at 5, the added steps stand at 170, 175, 180 and 185.
    // The first reaches the corner at the old angle, and step itself completes the turn.
    for (double number = 0; number < count; ++number)
    {
        PostedStep& added = inserted.emplace_back(step, step.GetSource(), true);
        TurnTable(added, start + turn * number / count, solver);
        if (added.IsExtendedDataMissing())
            continue;
        vxExtendedPostedMove data = added.GetExtendedData();
        data.isInserted = true;
        added.SetExtendedData(data);
    }
}

} // namespace

void TurnPathToSaw(PostedSteps& steps, const PoseSolver& solver)
{
    if (steps.empty() || !CanTurnPath(steps, solver.GetMachine()))
        return;
    const auto angles = FindTableAngles(steps, solver.GetMachine());
    // Angles are carried towards the front, so an empty one here means that no step has a way
    // across the axis.
    if (!angles.front())
        return;
    double angle = *angles.front();
    for (std::size_t index = 0; index < steps.size(); ++index)
    {
        angle = angles[index].value_or(angle); // where the path ends, the saw is still in its cut
        TurnTable(steps[index], angle, solver);
    }
    // Needs the final angles of all steps, because AddTurns measures the turn between two
    // neighbours.
    InsertSteps(steps,
                [&](const PostedStep& previous, const PostedStep& step, PostedSteps& inserted)
                { AddTurns(previous, step, solver, inserted); });
}

} // namespace post
