/*
 * Finds two sets of three rotary angles that direct both tool and saw, and builds a posted move
 * for each. While the angles aren't determined, the first and third axes can share a turn:
 * TurnFreeAxis sets one and makes up for it with the other, in the sense that CompareOuterAxes
 * gives. BuildCandidate uses this for the preferred start angle, ResolveFreeAngle to follow the
 * step before, so steps have to be resolved in their order.
 */
#include <post/builders/vx6axRotaryMoveBuilder.h>

#include <post/kinematics/rotaryangles.h>
#include <post/moves/toolpathmoves.h>

#include <cadcam/values/tolerances.h>

#include <misc/numbers/angles.h>

#include <algorithm>
#include <cmath>

namespace post
{

std::array<vxPosted6axMove, 2> vx6axRotaryMoveBuilder::BuildCandidate(const cadcam::vxCNCMove& source,
                                                                      const MoveNotes& notes,
                                                                      bool prefersNearestToZero) const
{
    const Point sawDirection = GetSawDirection(vxCNCMoveGrabber::Get6axMove(source)).value_or(Point());
    auto [first, second, state] = vxRotaryAngleUtils::Get6axAngles(
        GetMachine(),
        source.GetOrientation(),
        sawDirection,
        prefersNearestToZero,
        {.pole = GetParameters().GetPoleAngleTolDegree(), .reach = GetParameters().toolpathTolerance});
    const auto startType = GetParameters().startAngleType;
    if (state != AngleState::Determined &&
        (startType == vxQDLParam::FirstSolution || startType == vxQDLParam::ThirdSolution))
        for (Angles* const angles : {&first, &second})
            TurnFreeAxis(*angles, startType == vxQDLParam::FirstSolution ? 0 : 2, GetParameters().preferredStartAngle);

    KeepReachable(first, second);
    std::array<vxPosted6axMove, 2> candidate;
    candidate[0] = Build(source, notes, first, state);
    candidate[0].SetSawOrientation(sawDirection);
    // Copied after the saw's direction is set, so that both candidates carry it.
    candidate[1] = candidate[0];
    SetAngles(candidate[1], second);
    return candidate;
}

void vx6axRotaryMoveBuilder::ResolveFreeAngle(const vxPosted6axMove& previous, vxPosted6axMove& move) const
{
    // A previous step that is itself still free has no angle worth following.
    if (move.GetAngleState() == AngleState::Determined || previous.GetAngleState() != AngleState::Determined)
        return;
    Angles angles;
    std::ranges::copy(move.GetAngles(), angles.begin());
    TurnFreeAxis(angles, 2, previous.GetAngles()[2]);
    SetAngles(move, angles);
    // Lets the next step follow this one in turn.
    move.SetAngleState(AngleState::Determined);
}

// The axis has to be 0 or 2, as 2 - axis picks its partner. Turning the third of (30, 0, 10) to 25
// gives a turn of -15: the first becomes 15 where the outer axes turn alike, which keeps the sum
// of 40, and otherwise 45, which keeps the difference of 20.
void vx6axRotaryMoveBuilder::TurnFreeAxis(std::span<double> angles, std::size_t axis, double angle) const
{
    const double turn = angles[axis] - angle;
    angles[axis] = angle;
    angles[2 - axis] += CompareOuterAxes(angles[1]) > 0 ? turn : -turn;
}

// Positive when the first and third axes turn the tool in the same sense, with the third carried
// along by the second.
double vx6axRotaryMoveBuilder::CompareOuterAxes(double secondAngle) const
{
    const auto axes = GetMachine().GetRotaryAxes();
    const auto positions = GetMachine().GetPositions();
    // An axis of the table turns the tool the other way round.
    const double angle = positions[1] == RotaryAxis::Position::Head ? secondAngle : -secondAngle;
    const Point third =
        vxMachDefUtils::RotatePointAroundAxis(axes[2].direction, axes[1].direction, {}, angle * misc::RadiansPerDegree);
    const double cosine = Dot(axes[0].direction, third);
    // With one of them in the head and the other in the table, the same direction means opposite
    // turns, so the sign flips.
    return positions[0] == positions[2] ? cosine : -cosine;
}

} // namespace post
