/*
 * Turns a tool direction into two pairs of rotary angles and builds a posted move for each. A free
 * axis is settled first, by the saw's direction or by SettleFreeAngle; then KeepReachable gets
 * both pairs, and the second move is made from a copy of the first by SetAngles.
 */
#include <post/builders/vx5axRotaryMoveBuilder.h>

#include <post/kinematics/rotaryangles.h>

#include <cadcam/values/tolerances.h>

#include <misc/numbers/angles.h>
#include <misc/numbers/fasttrigonometry.h>

namespace post
{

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
    const bool turnsSaw = sawDirection && state == AngleState::FirstAngleFree;
    const std::size_t free = state == AngleState::SecondAngleFree ? 1 : 0;
    // A saw's angle depends on the second one, which is already fixed when the first is free.
    if (state != AngleState::Determined)
        for (Angles* const angles : {&first, &second})
            (*angles)[free] =
                turnsSaw ? GetSawAngle(*sawDirection, (*angles)[1]) : SettleFreeAngle((*angles)[free], free);
    // The saw now holds the axis, so the move must not be marked as free to turn.
    if (turnsSaw)
        state = AngleState::Determined;

    KeepReachable(first, second);
    std::array<vxPosted5axMove, 2> candidate;
    candidate[0] = Build(source, notes, first, state);
    candidate[1] = candidate[0];
    SetAngles(candidate[1], second);
    return candidate;
}

double vx5axRotaryMoveBuilder::GetSawAngle(const Point& sawDirection, double secondAngle) const
{
    const Point& axis = GetMachine().GetRotaryAxes()[0].direction;
    const Point atZero = vxMachDefUtils::GetDirectionOnPart(GetMachine(), m_sawDirection, std::array{0.0, secondAngle});
    // The sine takes its sign from the axis: from (1, 0, 0) to (0, 1, 0) about (0, 0, 1) it is 1
    // and the cosine 0, so 90 degrees for a head and -90 for a table.
    const double sine = Dot(Cross(atZero, sawDirection), axis);
    // A tiny negative sine would make a half turn -180 instead of 180.
    const double angle = misc::SafeAtan2(std::abs(sine) <= cadcam::Rounding ? 0 : sine, Dot(atZero, sawDirection)) *
                         misc::DegreesPerRadian;
    return GetMachine().GetPositions()[0] == RotaryAxis::Position::Head ? angle : -angle;
}

} // namespace post
