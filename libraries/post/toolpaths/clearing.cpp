#include <post/toolpaths/clearing.h>

#include <post/kinematics/machinepoints.h>
#include <post/vxPostException.h>

#include <cadcam/values/tolerances.h>
#include <cadcam/values/vectors.h>

#include <algorithm>
#include <cmath>

namespace post
{
namespace
{

using Point = PartExtent::Point;

/// By which the axis that turns furthest does so, whole turns included.
double GetDegrees(const TurnInAir& turn) noexcept
{
    double largest = 0;
    for (std::size_t axis = 0; axis < turn[0].GetAngles().size(); ++axis)
        largest = std::max(largest, std::abs(turn[1].GetAngles()[axis] - turn[0].GetAngles()[axis]));
    return largest;
}

/// Where the tool is on the part when all axes have gone this share of the way.
struct ToolInAir
{
    ToolInAir(const TurnInAir& turn, double share, const PoseSolver& solver)
    {
        const auto& [from, to] = turn;
        std::array<double, 3> values{};
        const std::span angles(values.data(), from.GetAngles().size());
        for (std::size_t axis = 0; axis < angles.size(); ++axis)
            angles[axis] = std::lerp(from.GetAngles()[axis], to.GetAngles()[axis], share);
        const vxMachDef& machine = solver.GetMachine();
        const PostingSetup& setup = solver.GetSetup();
        tip = vxMachDefUtils::GetToolpathPoint(
            machine, setup.offset, setup.toolLength, (1 - share) * from.GetPoint() + share * to.GetPoint(), angles);
        direction = vxMachDefUtils::GetDirectionOnPart(machine, machine.GetSpindleDirection(), angles);
    }

    Point tip;
    Point direction;
};

/// Whether an axis turns back by whole turns with the tool inside a hollow, or with the head swinging around its own
/// pivot. How far the toolpath reaches tells nothing about the room there.
bool TurnsInside(const TurnInAir& turn, const PoseSolver& solver)
{
    const double degrees = GetDegrees(turn);
    const double turns = std::round(degrees / 360);
    if (turns < 1 || std::abs(degrees - 360 * turns) > 1e-6)
        return false;
    const ToolInAir start(turn, 0, solver);
    const ToolInAir opposite(turn, 0.5 / turns, solver);
    return Dot(start.tip - opposite.tip, start.direction) < -1e-6 * GetLength(start.tip - opposite.tip);
}

/// Whether the parameters ask for it at all.
bool IsRetractWanted(const vxQDLParam& parameters) noexcept
{
    return parameters.retractToolAtMaxEnable || parameters.retractDistForLargeAngleChange != 0;
}

/// What has to lie between tool and part.
double GetRoom(const vxQDLParam& parameters) noexcept
{
    constexpr double Share = 0.005; // of the distance to which the tool is to be drawn back
    return std::max(Share * std::abs(parameters.retractDistForLargeAngleChange), cadcam::Rounding);
}

} // namespace

bool StaysClear(const TurnInAir& turn, const PartExtent& part, const PoseSolver& solver)
{
    constexpr double AngleStep = 5;
    if (!IsRetractWanted(solver.GetParameters()) || TurnsInside(turn, solver))
        return true;
    const double room = GetRoom(solver.GetParameters());
    const double count = 2 * std::ceil(std::max(GetDegrees(turn), AngleStep) / (2 * AngleStep)); // with the middle
    for (double index = 0; index <= count; ++index)
    {
        const ToolInAir tool(turn, index / count, solver);
        if (!part.IsOutside(tool.tip, tool.direction, room))
            return false;
    }
    return true;
}

TurnInAir KeepClear(const std::function<TurnInAir(double)>& make, const PostedStep& start, const PartExtent& part,
                    const PoseSolver& solver)
{
    constexpr double Growth = 1.25;
    constexpr double MostTimes = 1000;
    const auto getDistance = [](const PostedStep& from, const PostedStep& to)
    { return GetLength(to.GetToolpathPoint() - from.GetToolpathPoint()); };
    TurnInAir turn = make(1);
    if (!IsRetractWanted(solver.GetParameters()))
        return turn;
    if (getDistance(start, turn[0]) < GetRoom(solver.GetParameters()))
        throw vxPostException(codes::NoRewinding);
    for (double times = Growth; !StaysClear(turn, part, solver); times *= Growth)
    {
        TurnInAir further = make(times);
        const double way = getDistance(turn[0], further[0]) + getDistance(turn[1], further[1]);
        if (way <= cadcam::Rounding || times > MostTimes)
            throw vxPostException(codes::NoRewinding);
        turn = std::move(further);
    }
    return turn;
}

} // namespace post
