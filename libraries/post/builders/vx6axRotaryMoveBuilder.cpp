#include <post/builders/vx6axRotaryMoveBuilder.h>

#include <post/kinematics/rotaryangles.h>
#include <post/moves/toolpathmoves.h>

#include <cadcam/values/tolerances.h>

#include <misc/numbers/angles.h>

#include <algorithm>
#include <cmath>
#include <optional>

namespace post
{

std::array<vxPosted6axMove, 2> vx6axRotaryMoveBuilder::BuildCandidate(const cadcam::vxCNCMove& source,
                                                                      const MoveNotes& notes,
                                                                      bool prefersNearestToZero) const
{
    const Point sawDirection = GetSawDirection(vxCNCMoveGrabber::Get6axMove(source)).value_or(Point());
    auto [first, second, state] = vxRotaryAngleUtils::Get6axAngles(
        GetMachine(), source.GetOrientation(), sawDirection, prefersNearestToZero, GetParameters().toolpathTolerance);
    const auto startType = GetParameters().startAngleType;
    if (state != AngleState::Determined &&
        (startType == vxQDLParam::FirstSolution || startType == vxQDLParam::ThirdSolution))
        for (Angles* const angles : {&first, &second})
            *angles =
                Share(*angles, startType == vxQDLParam::FirstSolution ? 0 : 2, GetParameters().preferredStartAngle);

    KeepReachable(first, second);
    std::array<vxPosted6axMove, 2> candidate;
    candidate[0] = Build(source, notes, first, state);
    candidate[0].SetSawOrientation(sawDirection);
    candidate[1] = candidate[0];
    SetAngles(candidate[1], second);
    for (vxPosted6axMove& move : candidate)
        SettleSharedTurn(move);
    return candidate;
}

void vx6axRotaryMoveBuilder::ResolveFreeAngle(const vxPosted6axMove& previous, vxPosted6axMove& move) const
{
    if (move.GetAngleState() == AngleState::Determined || previous.GetAngleState() != AngleState::Determined)
        return;
    Angles angles;
    std::ranges::copy(move.GetAngles(), angles.begin());
    SetAngles(move, Share(angles, 2, previous.GetAngles()[2]));
    move.SetAngleState(AngleState::Determined);
}

vx6axRotaryMoveBuilder::Angles vx6axRotaryMoveBuilder::Share(const Angles& angles, std::size_t axis, double angle) const
{
    Angles shared = angles;
    shared[axis] = angle;
    shared[2 - axis] += CompareOuterAxes(angles[1]) > 0 ? angles[axis] - angle : angle - angles[axis];
    return shared;
}

double vx6axRotaryMoveBuilder::CompareOuterAxes(double secondAngle) const
{
    const auto axes = GetMachine().GetRotaryAxes();
    const auto positions = GetMachine().GetPositions();
    // An axis of the table turns the tool the other way round.
    const double angle = positions[1] == RotaryAxis::Position::Head ? secondAngle : -secondAngle;
    const Point third =
        vxMachDefUtils::RotatePointAroundAxis(axes[2].direction, axes[1].direction, {}, angle * misc::RadiansPerDegree);
    const double cosine = Dot(axes[0].direction, third);
    return positions[0] == positions[2] ? cosine : -cosine;
}

void vx6axRotaryMoveBuilder::SettleSharedTurn(vxPosted6axMove& move) const
{
    Angles angles;
    std::ranges::copy(move.GetAngles(), angles.begin());
    if (std::abs(CompareOuterAxes(angles[1])) < 1 - cadcam::Rounding)
        return;

    const double nearest = FindSharedAngle(angles);
    const auto fits = [&](double first)
    {
        const Angles shared = Share(angles, 0, first);
        return IsWithinLimits(shared[0], 0) && IsWithinLimits(shared[2], 2) && TryAngles(move, shared);
    };
    if (!FindNear(nearest, fits))
        SetAngles(move, Share(angles, 0, nearest));
}

bool vx6axRotaryMoveBuilder::IsWithinLimits(double angle, std::size_t axis) const
{
    const double tolerance = GetParameters().GetPoleAngleTolDegree();
    const double minimum = GetMachine().GetRotaryAxes()[axis].minimum - tolerance;
    const double maximum = GetMachine().GetRotaryAxes()[axis].maximum + tolerance;
    const double turned = BringAngleIntoRange(angle, minimum, maximum);
    return !GetParameters().KeepsRotaryLimits() || (turned >= minimum && turned <= maximum);
}

double vx6axRotaryMoveBuilder::FindSharedAngle(const Angles& angles) const
{
    constexpr int MostTurns = static_cast<int>(DefaultAxisLimit / 360);
    if (IsWithinLimits(angles[0], 0) && IsWithinLimits(angles[2], 2))
        return angles[0];

    const RotaryAxis& first = GetMachine().GetRotaryAxes()[0];
    const RotaryAxis& third = GetMachine().GetRotaryAxes()[2];
    const double sense = std::copysign(1.0, CompareOuterAxes(angles[1]));
    std::optional<double> nearest;
    for (int turns = -MostTurns; turns <= MostTurns; ++turns)
    {
        // Where the first axis may go while the third one keeps its limits, in this turn of it.
        const auto getFirst = [&](double thirdAngle)
        { return angles[0] + sense * (angles[2] + 360 * turns - thirdAngle); };
        const auto [from, to] = std::minmax({getFirst(third.minimum), getFirst(third.maximum)});
        const double lowest = std::max(from, first.minimum);
        const double highest = std::min(to, first.maximum);
        const double angle = std::max(lowest, std::min(angles[0], highest));
        const bool isPossible = lowest <= highest + GetParameters().GetPoleAngleTolDegree();
        if (isPossible && (!nearest || std::abs(angle - angles[0]) < std::abs(*nearest - angles[0])))
            nearest = angle;
    }
    return nearest.value_or(angles[0]);
}

} // namespace post
