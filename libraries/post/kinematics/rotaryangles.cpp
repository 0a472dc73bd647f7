#include <post/kinematics/rotaryangles.h>

#include <post/kinematics/checknumbers.h>
#include <post/kinematics/machinepoints.h>
#include <post/vxPostException.h>

#include <cadcam/values/tolerances.h>
#include <cadcam/values/vectors.h>

#include <misc/numbers/angles.h>
#include <misc/numbers/fasttrigonometry.h>

#include <algorithm>
#include <cmath>
#include <functional>
#include <numeric>
#include <optional>
#include <utility>

// Seen from the part, the rotary axes carry the tool back into the spindle: the first one about its own line, then the
// second one. Each keeps the cosine between the tool and its line. So between the two the tool points where a cone
// about the first line, through the tool, meets a cone about the second one, through the spindle: in two directions, in
// one, or nowhere.

namespace post::vxRotaryAngleUtils
{
namespace
{

using Position = RotaryAxis::Position;

/// The line about which a rotary axis turns what it carries, as seen from the part.
Point GetLine(const vxMachDef& machine, std::size_t index)
{
    const Point direction = cadcam::GetNormalized(machine.GetRotaryAxes()[index].direction);
    return machine.GetPositions()[index] == Position::Head ? -direction : direction;
}

/// The angle about the line from one direction to the other, in degrees. All have the length 1.
double GetAngleAround(const Point& line, const Point& from, const Point& to) noexcept
{
    const double sine = Dot(line, Cross(from, to));
    const double cosine = Dot(from, to) - Dot(line, from) * Dot(line, to);
    return misc::SafeAtan2(std::abs(sine) <= cadcam::Rounding ? 0 : sine, cosine) * misc::DegreesPerRadian;
}

/// Of directions with the length 1.
bool AreParallel(const Point& left, const Point& right) noexcept
{
    return cadcam::AreParallel(left, right, cadcam::Rounding * cadcam::Rounding);
}

/// Where a direction gets to when it is turned about a line.
struct Cone
{
    Cone(const Point& lineOfCone, const Point& directionOnIt, double smallestSquaredSine) noexcept
        : line(lineOfCone), direction(directionOnIt), cosine(Dot(line, direction))
    {
        isPole = std::abs(cosine * cosine - 1) <= smallestSquaredSine;
        if (isPole)
            cosine = std::copysign(1.0, cosine);
    }

    Point line;
    Point direction;
    double cosine;
    bool isPole; ///< whether the direction lies along the line, and stays where it is
};

/// Empty where they don't meet.
std::optional<std::pair<Point, Point>> MeetCones(const Cone& first, const Cone& second, double tolerance)
{
    if (AreParallel(first.line, second.line))
        return std::nullopt;
    const double between = Dot(first.line, second.line);
    const double factor = 1 / (1 - between * between);
    const double firstPart = factor * (first.cosine - second.cosine * between);
    const double secondPart = factor * (second.cosine - first.cosine * between);
    const double rest = 1 - (firstPart * first.cosine + secondPart * second.cosine);
    if (rest < -std::sqrt(std::max(tolerance, 0.0)))
        return std::nullopt;
    const Point inPlane = firstPart * first.line + secondPart * second.line;
    const Point across = std::sqrt(std::max(rest, 0.0)) * cadcam::GetNormalized(Cross(first.line, second.line));
    return std::pair(inPlane + across, inPlane - across);
}

/// How two axes carry the tool into the spindle; empty when they can't.
std::optional<RotarySolutions<2>> SolveTwoAxes(const std::array<Point, 2>& lines, const Point& tool,
                                               const Point& spindle, const Tolerances& tolerances)
{
    const double poleSine = misc::FastSin(tolerances.pole * misc::RadiansPerDegree);
    const Cone first(lines[0], tool, poleSine * poleSine);
    const Cone second(lines[1], spindle, poleSine * poleSine);
    const auto between = MeetCones(first, second, tolerances.reach);
    if (!between)
        return std::nullopt;

    const auto solve = [&](const Point& middle) -> std::array<double, 2>
    {
        return {first.isPole ? 0 : GetAngleAround(first.line, tool, middle),
                second.isPole ? 0 : GetAngleAround(second.line, middle, spindle)};
    };
    const AngleState state = second.isPole  ? AngleState::SecondAngleFree
                             : first.isPole ? AngleState::FirstAngleFree
                                            : AngleState::Determined;
    return RotarySolutions<2>{solve(between->first), solve(between->second), state};
}

/// How one axis carries the tool into the spindle.
struct Turn
{
    double angle = 0;
    bool isFree = false; ///< whether any other angle does, too
};

/// Empty when the axis can't.
/// @param tolerance of the cosine between tool and axis; it counts for a spindle at a right angle to that axis
std::optional<Turn> SolveOneAxis(const Point& line, const Point& tool, const Point& spindle, double tolerance)
{
    const double toolCosine = Dot(line, tool);
    const double spindleCosine = Dot(line, spindle);
    const double allowed = std::abs(spindleCosine) > cadcam::Rounding ? 1e-6 : tolerance;
    // Near the axis, a small difference of cosines is a large angle.
    const double missingSine =
        GetLength(Cross(line, tool)) * spindleCosine - GetLength(Cross(line, spindle)) * toolCosine;
    const bool isReached = std::abs(spindleCosine - toolCosine) <= allowed &&
                           std::abs(missingSine) <= std::max(allowed, Tolerances().pole * misc::RadiansPerDegree);
    if (!isReached)
        return std::nullopt;
    if (std::abs(spindleCosine) >= 1 - cadcam::Rounding)
        return Turn{.isFree = true};
    return Turn{.angle = GetAngleAround(line, tool, spindle)};
}

/// When one of two axes is locked, the other one does what is left. Empty when it can't.
std::optional<RotarySolutions<2>> SolveBesideLockedAxis(const vx5axMachDef& machine, const std::array<Point, 2>& lines,
                                                        const Point& tool, const Point& spindle)
{
    constexpr double Tolerance = 1e-6;
    const auto axes = machine.GetRotaryAxes();
    if (!axes[0].IsLocked() && !axes[1].IsLocked())
        return std::nullopt;
    const std::size_t locked = axes[0].IsLocked() ? 0 : 1;
    const std::size_t moving = 1 - locked;
    const double lockedTurn = axes[locked].minimum * misc::RadiansPerDegree;
    const auto turn =
        locked == 0
            ? SolveOneAxis(
                  lines[1], vxMachDefUtils::RotatePointAroundAxis(tool, lines[0], {}, lockedTurn), spindle, Tolerance)
            : SolveOneAxis(
                  lines[0], tool, vxMachDefUtils::RotatePointAroundAxis(spindle, lines[1], {}, -lockedTurn), Tolerance);
    if (!turn)
        return std::nullopt;
    RotarySolutions<2> solutions;
    solutions.first[locked] = axes[locked].minimum;
    solutions.first[moving] = turn->angle;
    solutions.second = solutions.first;
    if (turn->isFree)
        solutions.state = moving == 0 ? AngleState::FirstAngleFree : AngleState::SecondAngleFree;
    return solutions;
}

/// Toolpaths give directions with few digits. What that leaves of an angle of 0 or 180 degrees would keep an axis busy.
void SettleAtHalfTurns(std::array<double, 2>& angles) noexcept
{
    constexpr double Largest = 0.0008;
    for (double& angle : angles)
        if (std::abs(std::remainder(angle, 180)) <= Largest)
            angle = std::abs(angle) < 90 ? 0 : 180;
}

template <std::size_t Count>
double GetDistanceFromZero(const std::array<double, Count>& angles) noexcept
{
    return std::transform_reduce(
        angles.begin(), angles.end(), 0.0, std::plus(), [](double angle) { return misc::AngleDistance(angle, 0.0); });
}

/// Puts the smaller angles first.
template <std::size_t Count>
void PreferNearestToZero(RotarySolutions<Count>& solutions, double tolerance) noexcept
{
    if (GetDistanceFromZero(solutions.first) - tolerance > GetDistanceFromZero(solutions.second))
        std::swap(solutions.first, solutions.second);
}

/// How a saw is held: three directions at right angles, each of length 1.
struct SawFrame
{
    SawFrame(const Point& toolDirection, const Point& sawDirection)
        : tool(cadcam::GetNormalized(toolDirection)),
          across(cadcam::GetNormalized(Cross(tool, sawDirection))),
          saw(Cross(across, tool))
    {
    }

    Point tool;
    Point across;
    Point saw; ///< where it cuts to
};

/// About a line that both frames see alike: the angle from the first one to the second, in degrees.
double GetAngleAround(const Point& line, const SawFrame& from, const SawFrame& to) noexcept
{
    const Point turns = Cross(from.tool, to.tool) + Cross(from.across, to.across) + Cross(from.saw, to.saw);
    const double cosines = Dot(from.tool, to.tool) + Dot(from.across, to.across) + Dot(from.saw, to.saw);
    const double sine = Dot(line, turns);
    return misc::SafeAtan2(std::abs(sine) <= cadcam::Rounding ? 0 : sine, cosines - 1) * misc::DegreesPerRadian;
}

bool IsVertical(const Point& unitVector) noexcept
{
    return std::abs(std::abs(unitVector.z) - 1) <= cadcam::Rounding;
}

/// @param tolerance an angle in degrees
bool IsAlong(const Point& direction, const Point& line, double tolerance) noexcept
{
    return GetLength(Cross(direction, line)) <= misc::FastSin(tolerance * misc::RadiansPerDegree);
}

/// Whether the third axis of a usual machine can turn the saw alone, because the tool stands upright on the table.
bool IsUprightOnTable(const vx6axCSMachDef& machine, const Point& tool, double tolerance)
{
    constexpr std::array Usual = {Position::Table, Position::Table, Position::Head};
    return std::ranges::equal(machine.GetPositions(), Usual) && IsVertical(GetLine(machine, 2)) &&
           IsAlong(tool, {0, 0, 1}, tolerance) && tool.z > 0 &&
           IsVertical(cadcam::GetNormalized(machine.GetSpindleDirection())) && machine.GetSpindleDirection().z > 0;
}

RotarySolutions<3> SolveUpright(const vx6axCSMachDef& machine, const SawFrame& atZero, const SawFrame& onPart)
{
    const RotarySolutions<3>::Angles angles = {0, 0, GetAngleAround(GetLine(machine, 2), onPart.saw, atZero.saw)};
    return {angles, angles};
}

/// The third axis keeps its place between spindle and saw, so it is known where it lies on the part. The first two
/// carry it back as they would carry a tool. Then it turns the saw into its place.
RotarySolutions<3> SolveThreeAxes(const vx6axCSMachDef& machine, const SawFrame& atZero, const SawFrame& onPart,
                                  const Tolerances& tolerances)
{
    const std::array lines = {GetLine(machine, 0), GetLine(machine, 1), GetLine(machine, 2)};
    const Point thirdOnPart = Dot(lines[2], atZero.tool) * onPart.tool + Dot(lines[2], atZero.across) * onPart.across +
                              Dot(lines[2], atZero.saw) * onPart.saw;
    auto firstTwo = SolveTwoAxes({lines[0], lines[1]}, thirdOnPart, lines[2], tolerances);
    if (!firstTwo)
        throw vxPostException(codes::NoSolutionForAngles);
    if (firstTwo->state == AngleState::FirstAngleFree)
    {
        // The first and the third axis share one turn. Where they lie along each other, the second one is put across.
        const bool sharesLine = AreParallel(lines[0], lines[2]);
        firstTwo->first[0] = sharesLine ? GetAngleAround(lines[0], onPart.across, lines[1]) : 180;
        firstTwo->second[0] = sharesLine ? GetAngleAround(lines[0], onPart.across, -lines[1]) : 0;
    }

    const auto addThird = [&](const std::array<double, 2>& angles) -> RotarySolutions<3>::Angles
    {
        const auto carry = [&](Point direction)
        {
            for (std::size_t index = 0; index < 2; ++index)
                direction = vxMachDefUtils::RotatePointAroundAxis(
                    direction, lines[index], {}, angles[index] * misc::RadiansPerDegree);
            return direction;
        };
        const SawFrame carried(carry(onPart.tool), carry(onPart.saw));
        return {angles[0], angles[1], GetAngleAround(lines[2], carried, atZero)};
    };
    return {addThird(firstTwo->second), addThird(firstTwo->first)};
}

/// Whether the saw has its right place in the tool. Where the third axis turns the saw alone, any place will do.
bool FitsMachine(const vx6axCSMachDef& machine, const Point& toolDirection, const Point& sawDirection, double tolerance)
{
    const auto getCosine = [](const Point& tool, const Point& saw)
    { return Dot(cadcam::GetNormalized(tool), cadcam::GetNormalized(saw)); };
    const double difference =
        getCosine(toolDirection, sawDirection) - getCosine(machine.GetSpindleDirection(), machine.GetSawDirection());
    return difference * difference <= 2 * tolerance ||
           AreParallel(GetLine(machine, 2), cadcam::GetNormalized(machine.GetSpindleDirection()));
}

/// Whether the first and the third axis both turn the tool about itself.
bool AreAllAlongTool(const vx6axCSMachDef& machine, const Point& tool, double tolerance)
{
    return AreParallel(GetLine(machine, 0), GetLine(machine, 2)) && IsAlong(tool, GetLine(machine, 0), tolerance);
}

} // namespace

double Get4axAngle(const vx4axMachDef& machine, const Point& toolDirection, double tolerance)
{
    CheckNumbers(toolDirection);
    const auto turn = SolveOneAxis(GetLine(machine, 0),
                                   cadcam::GetNormalized(toolDirection),
                                   cadcam::GetNormalized(machine.GetSpindleDirection()),
                                   tolerance);
    if (!turn)
        throw vxPostException(codes::UnsupportedMovement);
    return turn->angle;
}

RotarySolutions<2> Get5axAngles(const vx5axMachDef& machine, const Point& toolDirection, const Tolerances& tolerances,
                                bool prefersNearestToZero)
{
    CheckNumbers(toolDirection);
    const std::array lines = {GetLine(machine, 0), GetLine(machine, 1)};
    const Point tool = cadcam::GetNormalized(toolDirection);
    const Point spindle = cadcam::GetNormalized(machine.GetSpindleDirection());
    if (const auto solution = SolveBesideLockedAxis(machine, lines, tool, spindle))
        return *solution;

    auto solutions = SolveTwoAxes(lines, tool, spindle, tolerances);
    if (!solutions)
        throw vxPostException(codes::UnsupportedMovement);
    SettleAtHalfTurns(solutions->first);
    SettleAtHalfTurns(solutions->second);
    if (prefersNearestToZero && solutions->state == AngleState::Determined)
        PreferNearestToZero(*solutions, cadcam::Rounding);
    return *solutions;
}

RotarySolutions<3> Get6axAngles(const vx6axCSMachDef& machine, const Point& toolDirection, const Point& sawDirection,
                                bool prefersNearestToZero, const Tolerances& tolerances)
{
    CheckNumbers(toolDirection);
    CheckNumbers(sawDirection);
    if (GetSquaredLength(sawDirection) <= cadcam::Rounding)
        throw vxPostException(codes::InvalidSawOrientation);
    if (!FitsMachine(machine, toolDirection, sawDirection, tolerances.reach))
        throw vxPostException(codes::NoSolutionForAngles);

    const SawFrame atZero(machine.GetSpindleDirection(), machine.GetSawDirection());
    const SawFrame onPart(toolDirection, sawDirection);
    const bool isUpright = IsUprightOnTable(machine, onPart.tool, tolerances.pole);
    const bool isFree = AreAllAlongTool(machine, onPart.tool, tolerances.pole);
    constexpr double Exact = 1e-5; // where the tool lies beside them, both axes turn it elsewhere
    auto solutions =
        isUpright && isFree
            ? SolveUpright(machine, atZero, onPart)
            : SolveThreeAxes(
                  machine, atZero, onPart, {.pole = isFree ? tolerances.pole : Exact, .reach = tolerances.reach});
    if (isUpright || prefersNearestToZero)
        PreferNearestToZero(solutions, 0);
    solutions.state = isFree ? AngleState::FirstAngleFree : AngleState::Determined;
    return solutions;
}

} // namespace post::vxRotaryAngleUtils
