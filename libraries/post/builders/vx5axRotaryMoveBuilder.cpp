#include <post/builders/vx5axRotaryMoveBuilder.h>

#include <post/kinematics/rotaryangles.h>

#include <cadcam/values/tolerances.h>

#include <misc/numbers/angles.h>

namespace post
{
namespace
{

/// The number of the axis that may stand anywhere, or of one behind the last.
std::size_t GetFreeAxis(const vxPosted5axMove& move) noexcept
{
    switch (move.GetAngleState())
    {
    case AngleState::FirstAngleFree:
        return 0;
    case AngleState::SecondAngleFree:
        return 1;
    case AngleState::Determined:
        break;
    }
    return 2;
}

} // namespace

std::array<vxPosted5axMove, 2> vx5axRotaryMoveBuilder::BuildCandidate(const cadcam::vxCNCMove& source,
                                                                      const MoveNotes& notes,
                                                                      bool prefersNearestToZero) const
{
    auto [first, second, state] = vxRotaryAngleUtils::Get5axAngles(
        GetMachine(),
        source.GetOrientation(),
        {.pole = GetParameters().GetPoleAngleTolDegree(), .reach = GetParameters().toolpathTolerance},
        prefersNearestToZero);
    const auto sawDirection = GetSawDirection(source);
    const bool turnsSaw = sawDirection && state == AngleState::FirstAngleFree && std::abs(first[1]) <= cadcam::Rounding;
    if (turnsSaw)
        first[0] = second[0] = GetSawAngle(*sawDirection);

    KeepReachable(first, second);
    std::array<vxPosted5axMove, 2> candidate;
    candidate[0] = Build(source, notes, first, state);
    candidate[1] = candidate[0];
    SetAngles(candidate[1], second);
    if (state != AngleState::Determined && !turnsSaw)
        for (vxPosted5axMove& move : candidate)
            SettleFreeAngle(move, GetFreeAxis(move));
    return candidate;
}

double vx5axRotaryMoveBuilder::GetSawAngle(const Point& sawDirection) const
{
    const Point atZero{1, 0, 0};
    const double angle = misc::SafeAcos(Dot(atZero, sawDirection), 1e-10) * misc::DegreesPerRadian;
    const bool isClockwise = Dot(Cross(atZero, sawDirection), GetMachine().GetRotaryAxes()[0].direction) < 0;
    const bool turnsTool = GetMachine().GetPositions()[0] == RotaryAxis::Position::Head;
    return isClockwise == turnsTool ? -angle : angle;
}

} // namespace post
