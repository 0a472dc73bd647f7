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

double GetTurnOfAxis(const PostedStep& previous, const PostedStep& step, std::size_t axis) noexcept
{
    const double from = previous.GetAngles()[axis];
    const double to = step.GetAngles()[axis];
    return step.TurnsShortWay() ? misc::AngleDistance(from, to) : std::abs(to - from);
}

std::vector<PartTurn> GetPartTurns(const vxMachDef& machine, const PostedStep& previous, const PostedStep& step)
{
    const auto* const machine5ax = dynamic_cast<const vx5axMachDef*>(&machine);
    if (machine5ax != nullptr && machine5ax->GetRotationType() == vx5axMachDef::TableTableWithoutTool)
        return {};
    std::vector<PartTurn> turns;
    for (std::size_t index = 0; index < step.GetAngles().size(); ++index)
    {
        const double turn = GetTurnOfAxis(previous, step, index);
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

/// The way of the slide that goes furthest.
double GetSlideLength(const PostedStep& previous, const PostedStep& step) noexcept
{
    const Point way = step.GetPoint() - previous.GetPoint();
    return std::max({std::abs(way.x), std::abs(way.y), std::abs(way.z)});
}

/// Whatever a rotary axis turns, it moves something at this distance.
/// @param degrees of all turns together
double GetNominalLength(double degrees, vxMachDef::Units units) noexcept
{
    const double radius = units == measures::vxUnitsFactory::Metric ? 30 : 30 / 25.4;
    return radius * degrees * misc::RadiansPerDegree;
}

double GetPathLength(const PoseSolver& solver, const PostedStep& previous, const PostedStep& step)
{
    constexpr double Stillness = 1e-6; // what rounding makes of a tip that stays where it is
    const double onPart = GetLength(step.GetToolpathPoint() - previous.GetToolpathPoint());
    const double onMachine = GetSlideLength(previous, step);
    double degrees = 0;
    for (std::size_t axis = 0; axis < step.GetAngles().size(); ++axis)
        degrees += GetTurnOfAxis(previous, step, axis);
    if (std::max(onPart, onMachine) > Stillness || IsZero(degrees))
        return onPart > Stillness ? onPart : std::max(onPart, onMachine);
    const double ofTurn = GetRotaryPathLength(solver, previous, step);
    return ofTurn > Stillness ? ofTurn : GetNominalLength(degrees, solver.GetMachine().GetUnits());
}

/// Also whether it is a number.
bool IsKnown(double rate) noexcept
{
    return std::abs(rate) > cadcam::Rounding;
}

/// The tool is drawn back as fast as the machine goes, whatever feed rate it has in the cut.
double GetRate(const PostedStep& step, const vxMachDynamics& dynamics) noexcept
{
    return step.IsDrawnBack() && step.IsRapid() && IsKnown(dynamics.rapidRate) ? dynamics.rapidRate
                                                                               : step.GetFeedRate();
}

/// Near a pole, axes go far while the tip hardly moves. They take their time for that, whatever its feed rate is.
double GetShortestTime(const PostedStep& previous, const PostedStep& step, double rate, const PoseSolver& solver)
{
    double length = GetSlideLength(previous, step);
    for (std::size_t axis = 0; axis < step.GetAngles().size(); ++axis)
        length =
            std::max(length, GetNominalLength(GetTurnOfAxis(previous, step, axis), solver.GetMachine().GetUnits()));
    const double fastest = solver.GetSetup().dynamics.rapidRate;
    return IsKnown(fastest) ? length / std::max(fastest, rate) * 60 : 0;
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
        const double rate = GetRate(step, dynamics);
        if (!IsKnown(rate))
        {
            step.SetTime(0);
            continue;
        }
        const double length = GetPathLength(solver, steps[index - 1], step);
        const double time = std::max(length / rate * 60, GetShortestTime(steps[index - 1], step, rate, solver));
        step.SetTime(IsZero(length) ? time : std::max(time, ShortestTime));
    }
}

} // namespace post
