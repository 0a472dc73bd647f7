#include <post/toolpaths/movetimes.h>

#include <post/kinematics/machinepoints.h>
#include <post/machines/machinekinds.h>
#include <post/moves/toolaxis.h>

#include <cadcam/values/matrices.h>
#include <cadcam/values/tolerances.h>
#include <cadcam/values/vectors.h>

#include <misc/numbers/angles.h>

#include <algorithm>
#include <cmath>
#include <vector>

namespace post
{
namespace
{

using Point = vxMachDef::Point;

constexpr double ShortestTime = 1e-5; // seconds

bool IsZero(double length) noexcept
{
    return std::abs(length) <= cadcam::Rounding;
}

/// A rotary axis that turns the part, and by how many degrees.
struct PartTurn
{
    const RotaryAxis* axis;
    double angle;
};

double GetTurn(double from, double to) noexcept
{
    const double turn = misc::AngleDistance(from, to);
    return IsZero(turn) ? std::abs(to - from) : turn; // whole turns
}

std::vector<PartTurn> GetPartTurns(const vxMachDef& machine, const PostedStep& previous, const PostedStep& step)
{
    const auto* const machine5ax = dynamic_cast<const vx5axMachDef*>(&machine);
    if (machine5ax != nullptr && machine5ax->GetRotationType() == vx5axMachDef::TableTableWithoutTool)
        return {};
    std::vector<PartTurn> turns;
    for (std::size_t index = 0; index < step.GetAngles().size(); ++index)
    {
        const double turn = GetTurn(previous.GetAngles()[index], step.GetAngles()[index]);
        if (machine.GetPositions()[index] == RotaryAxis::Position::Table && turn != 0)
            turns.push_back({&machine.GetRotaryAxes()[index], turn});
    }
    return turns;
}

double GetDistanceToAxis(const Point& point, const RotaryAxis& axis) noexcept
{
    return GetLength(Cross(point - axis.point, axis.direction));
}

/// How far the tip of the tool goes over a part that turns under it.
double GetRotaryPathLength(const PoseSolver& solver, const PostedStep& previous, const PostedStep& step)
{
    auto turns = GetPartTurns(solver.GetMachine(), previous, step);
    if (turns.empty())
        return 0;
    Point tip = GetToolTip(step, solver.GetMachine(), solver.GetSetup().toolLength);
    if (turns.size() == 1)
        return GetDistanceToAxis(tip, *turns[0].axis) * turns[0].angle * misc::RadiansPerDegree;

    // The axis that turns least goes in steps of a tenth of a degree.
    std::ranges::stable_sort(turns, {}, &PartTurn::angle);
    const double least = turns.front().angle;
    const double count = std::max(10.0, std::ceil(least * 10));
    std::vector<vxMachDef::Matrix> parts;
    for (const PartTurn& turn : turns)
    {
        const auto rotation = cadcam::RotationMatrixAroundAxis(turn.axis->direction, turn.angle / count);
        Point moved = turn.axis->point;
        moved.Transform(rotation);
        parts.push_back(
            vxMachDef::Matrix::Multiply(vxMachDef::Matrix::CreateTranslation(turn.axis->point - moved), rotation));
    }
    double length = 0;
    for (int index = 0; index < static_cast<int>(count); ++index)
    {
        const Point before = tip;
        for (const auto& part : parts)
            tip.Transform(part);
        length += GetLength(tip - before);
    }
    return length;
}

/// Where axes turn about the tip of the tool, they move something at this distance all the same.
double GetNominalLength(const PostedStep& previous, const PostedStep& step, vxMachDef::Units units) noexcept
{
    const double radius = units == measures::vxUnitsFactory::Metric ? 30 : 30 / 25.4;
    double degrees = 0;
    for (std::size_t axis = 0; axis < step.GetAngles().size(); ++axis)
        degrees += GetTurn(previous.GetAngles()[axis], step.GetAngles()[axis]);
    return radius * degrees * misc::RadiansPerDegree;
}

/// Whether the tool has been drawn back for the axes to turn. Of a toolpath that is gone the other way, it comes last.
bool TurnsBesidePart(const PostedStep& previous, const PostedStep& step) noexcept
{
    const auto is = [](const PostedStep& each, vxPostedMove::Type type)
    { return each.IsInserted() && each.GetMoveType() == type; };
    constexpr auto Connection = vxPostedMove::ConnectionInClearanceArea;
    return (is(previous, vxPostedMove::Retract) && is(step, Connection)) ||
           (is(previous, Connection) && is(step, vxPostedMove::Retract));
}

double GetPathLength(const PoseSolver& solver, const PostedStep& previous, const PostedStep& step)
{
    constexpr double Stillness = 1e-9;   // what rounding makes of a tip that stays where it is
    constexpr double ShortestWay = 1e-6; // over a part: steps stand nearer where axes turn at once
    const double onPart = GetLength(step.GetToolpathPoint() - previous.GetToolpathPoint());
    if (onPart > ShortestWay && !TurnsBesidePart(previous, step))
        return onPart;
    const Point way = step.GetPoint() - previous.GetPoint();
    const double onMachine = std::max({std::abs(way.x), std::abs(way.y), std::abs(way.z)});
    if (onMachine > Stillness)
        return onMachine;
    const double ofTurn = GetRotaryPathLength(solver, previous, step);
    return ofTurn > Stillness ? ofTurn : GetNominalLength(previous, step, solver.GetMachine().GetUnits());
}

/// Also whether it is a number.
bool IsKnown(double rate) noexcept
{
    return std::abs(rate) > cadcam::Rounding;
}

} // namespace

void ComputeMoveTimes(PostedSteps& steps, const PoseSolver& solver)
{
    if (steps.size() < 2)
        return;
    const vxMachDynamics& dynamics = solver.GetSetup().dynamics;
    steps.front().SetTime(0);
    for (std::size_t index = 1; index < steps.size(); ++index)
    {
        PostedStep& step = steps[index];
        if (!IsKnown(step.GetFeedRate()))
        {
            const double usual = step.IsRapid() ? dynamics.rapidRate : dynamics.feedRate;
            step.SetFeedRate(IsKnown(usual) ? usual : 0);
        }
        double length = GetPathLength(solver, steps[index - 1], step);
        if (step.IsRapid()) // rotary axes are no faster than the linear ones
            length = std::max(length, GetNominalLength(steps[index - 1], step, solver.GetMachine().GetUnits()));
        const bool takesTime = step.GetFeedRate() != 0 && !IsZero(length);
        step.SetTime(takesTime ? std::max(length / step.GetFeedRate() * 60, ShortestTime) : 0);
    }
}

} // namespace post
