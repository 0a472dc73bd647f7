/*
 * Finds the rotary axis that the pose of a step leaves open, and turns it with the tool staying
 * where it is on the part. An axis comes from Find, which settles once whether and in which sense
 * a saw's third axis has to turn along. Turn and GetWaves take their angles from GetTurned, which
 * applies that ratio, while TurnSawHalfWay works out its own. The solver is held by pointer, so it
 * has to outlive the axis.
 */
#include <post/toolpaths/FreeAxis.h>

#include <post/kinematics/machinepoints.h>

#include <cadcam/values/vectors.h>

#include <misc/numbers/angles.h>

#include <algorithm>
#include <cmath>

namespace post
{
namespace
{

constexpr std::size_t SawAxis = 2;

/// How a saw's third axis has to turn for each degree of the first one, so that the saw keeps its direction.
double FindThirdTurn(const vx6axCSMachDef& machine, std::span<const double> angles)
{
    const auto getDirection = [&](double first, double third)
    {
        return vxMachDefUtils::GetDirectionOnPart(
            machine, machine.GetSawDirection(), std::array{angles[0] + first, angles[1], angles[SawAxis] + third});
    };
    const auto direction = getDirection(0, 0);
    // A quarter turn tells both senses apart: 90 and -90 of the third axis lie half a turn from
    // each other.
    const auto isKept = [&](double third) { return GetLength(getDirection(90, third) - direction) < 1e-3; };
    if (isKept(90))
        return 1;
    // With 0, neither sense keeps the direction, and Find returns nothing for the saw.
    return isKept(-90) ? -1 : 0;
}

/// The short way round.
double GetMiddle(double from, double to) noexcept
{
    // Between 350 and 10 the middle lies at a whole turn, not at 180.
    return (from + to + 360.0 * misc::GetTurnsToNearest(from, to)) / 2;
}

} // namespace

double FreeAxis::Wave::GetHeight() const noexcept
{
    return std::hypot(cosine, sine);
}

double FreeAxis::Wave::GetCrest() const noexcept
{
    // The wave equals mean + GetHeight() * cos(angle - crest), so cosine 0 and sine 1 put the
    // crest at 90.
    return std::atan2(sine, cosine) * misc::DegreesPerRadian;
}

std::optional<FreeAxis> FreeAxis::Find(const PoseSolver& solver, const PostedStep& step, bool mayCarrySlides)
{
    // A lone angle goes on even if it counts as determined, since the comparison with the spindle
    // below decides about it.
    if (step.GetAngleState() == AngleState::Determined && step.GetAngles().size() != 1)
        return {};
    const vxMachDef& machine = solver.GetMachine();
    FreeAxis axis(solver, step.GetAngleState() == AngleState::SecondAngleFree ? 1 : 0);
    const RotaryAxis& found = machine.GetRotaryAxes()[axis.m_index];
    const auto isCarrier = [&](const auto& axes) { return axes[axis.m_index]; };
    if (found.IsLocked() || (!mayCarrySlides && std::ranges::any_of(machine.GetLinearAxes().carriers, isCarrier)))
        return {};
    // Machines with one rotary axis don't say when it is free.
    const double cosine = std::abs(Dot(found.direction, machine.GetSpindleDirection()));
    if (step.GetAngles().size() == 1 && std::abs(cosine - 1) > 1e-6)
        return {};
    if (machine.GetMachineType() != vxMachDef::ChainSaw)
        return axis;
    const auto positions = machine.GetPositions();
    if (positions[0] != RotaryAxis::Position::Table || positions[SawAxis] != RotaryAxis::Position::Head)
        return {};
    // The cast relies on the machine type checked above.
    axis.m_thirdTurn = FindThirdTurn(static_cast<const vx6axCSMachDef&>(machine), step.GetAngles());
    if (axis.m_thirdTurn == 0)
        return {};
    return axis;
}

bool FreeAxis::IsInTable() const noexcept
{
    return m_solver->GetMachine().GetPositions()[m_index] == RotaryAxis::Position::Table;
}

void FreeAxis::Turn(PostedStep& step, double angle) const
{
    const Angles angles = GetTurned(step, angle);
    // GetTurned fills three angles, but the solver gets only as many as the step has.
    m_solver->SetAngles(step, std::span(angles).first(step.GetAngles().size()));
}

void FreeAxis::TurnSawHalfWay(PostedStep& step, const PostedStep& previous, const PostedStep& next) const
{
    // The third angle without the share that follows the first one: with a ratio of 1, angles of
    // 30 and 50 give 20, and so do 40 and 60.
    const auto getSawAngle = [this](const PostedStep& posted)
    { return posted.GetAngles()[SawAxis] - m_thirdTurn * GetAngle(posted); };
    const double angle = GetMiddle(GetAngle(previous), GetAngle(next));
    const double sawAngle = GetMiddle(getSawAngle(previous), getSawAngle(next));
    m_solver->TurnTool(step, std::array{angle, step.GetAngles()[1], sawAngle + m_thirdTurn * angle});
}

void FreeAxis::TurnInsteadOfSaw(PostedStep& step, double thirdAngle) const
{
    // As the ratio of a saw is 1 or -1, GetTurned brings the third axis to thirdAngle. With -1,
    // angles of 10 and 40 and 60 wanted, the first axis goes to -10 and the third to 40 + 20.
    Turn(step, GetAngle(step) + m_thirdTurn * (thirdAngle - step.GetAngles()[SawAxis]));
}

std::array<FreeAxis::Wave, 3> FreeAxis::GetWaves(const PostedStep& step) const
{
    const PostingSetup& setup = m_solver->GetSetup();
    const auto getValues = [&](double angle)
    {
        const Angles angles = GetTurned(step, angle);
        const auto point = vxMachDefUtils::GetMachinePoint(m_solver->GetMachine(),
                                                           setup.offset,
                                                           setup.toolLength,
                                                           step.GetToolpathPoint(),
                                                           std::span(angles).first(step.GetAngles().size()));
        return std::array{point.x, point.y, point.z};
    };
    const auto atZero = getValues(0);
    const auto atQuarter = getValues(90);
    const auto atHalf = getValues(180);
    std::array<Wave, 3> waves;
    for (std::size_t index = 0; index < waves.size(); ++index)
    {
        // The cosine terms at 0 and 180 cancel out, and at 90 only the sine is left: values of 7,
        // 8 and 3 at 0, 90 and 180 give mean 5, cosine 2 and sine 3.
        const double mean = (atZero[index] + atHalf[index]) / 2;
        waves[index] = {mean, (atZero[index] - atHalf[index]) / 2, atQuarter[index] - mean};
    }
    return waves;
}

FreeAxis::Angles FreeAxis::GetTurned(const PostedStep& step, double angle) const
{
    Angles angles{};
    std::ranges::copy(step.GetAngles(), angles.begin());
    // Has to come before the free angle is overwritten, as it needs the old one.
    if (m_thirdTurn != 0)
        angles[SawAxis] += m_thirdTurn * (angle - angles[m_index]);
    angles[m_index] = angle;
    return angles;
}

} // namespace post
