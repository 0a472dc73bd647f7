/*
 * Turns a saw's move into two candidate positions of three rotary axes, and settles the angles
 * where the first and the third axis turn about one line. BuildCandidate takes both solutions from
 * Get6axAngles, applies the preferred start angle, then the limits, and builds the moves last.
 * ResolveFreeAngle later replaces a free choice by one that follows the move before. Both rely on
 * Share, which turns one outer axis and lets the other make up for it, in the sense that
 * CompareOuterAxes finds.
 */
#include <post/creators/vx6axRotaryMoveBuilder.h>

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
    // Only a free pair may be turned to the start angle, as determined angles have nothing to
    // spare. Other start types leave the angles as Get6axAngles gave them.
    if (state != AngleState::Determined &&
        (startType == vxQDLParam::FirstSolution || startType == vxQDLParam::ThirdSolution))
        for (Angles* const angles : {&first, &second})
            *angles =
                Share(*angles, startType == vxQDLParam::FirstSolution ? 0 : 2, GetParameters().preferredStartAngle);

    // Comes after the start angle, so the limits win where that angle would lead out of them.
    if (GetParameters().KeepsRotaryLimits())
        for (Angles* const angles : {&first, &second})
            *angles = ShareWithinLimits(*angles);

    std::array<vxPosted6axMove, 2> candidate;
    candidate[0] = Build(source, notes, first, state);
    candidate[0].SetSawOrientation(sawDirection);
    candidate[1] = candidate[0];
    SetAngles(candidate[1], second);
    return candidate;
}

// Needs the moves in their order: a move that is settled here counts as determined, and can pass
// its third angle on to the next one.
void vx6axRotaryMoveBuilder::ResolveFreeAngle(const vxPosted6axMove& previous, vxPosted6axMove& move) const
{
    if (move.GetAngleState() == AngleState::Determined || previous.GetAngleState() != AngleState::Determined)
        return;
    Angles angles;
    std::ranges::copy(move.GetAngles(), angles.begin());
    SetAngles(move, Share(angles, 2, previous.GetAngles()[2]));
    move.SetAngleState(AngleState::Determined);
}

// With axes of the same sense the sum of the outer angles stays: turning the first from 30 to 50
// takes 20 from the third. With opposite senses the difference stays, and the third gains 20. The
// axis must be 0 or 2, since 2 - axis has to name the other outer one.
vx6axRotaryMoveBuilder::Angles vx6axRotaryMoveBuilder::Share(const Angles& angles, std::size_t axis, double angle) const
{
    Angles shared = angles;
    shared[axis] = angle;
    shared[2 - axis] += CompareOuterAxes(angles[1]) > 0 ? angles[axis] - angle : angle - angles[axis];
    return shared;
}

// Turns the third axis about the second by the given angle and takes its dot product with the
// first, which is the cosine between them as the directions have length 1. The sign flips when one
// outer axis is in the head and the other in the table.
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

vx6axRotaryMoveBuilder::Angles vx6axRotaryMoveBuilder::ShareWithinLimits(const Angles& angles) const
{
    constexpr int MostTurns = static_cast<int>(DefaultAxisLimit / 360);
    const double tolerance = GetParameters().GetPoleAngleTolDegree();
    const RotaryAxis& first = GetMachine().GetRotaryAxes()[0];
    const RotaryAxis& third = GetMachine().GetRotaryAxes()[2];
    const auto isInside = [&](double angle, const RotaryAxis& axis)
    {
        const double turned = BringAngleIntoRange(angle, axis.minimum - tolerance, axis.maximum + tolerance);
        return turned >= axis.minimum - tolerance && turned <= axis.maximum + tolerance;
    };
    const double sense = CompareOuterAxes(angles[1]);
    const bool shareLine = std::abs(sense) >= 1 - cadcam::Rounding;
    // Angles that whole turns alone can bring within the limits are returned as they are, not yet
    // turned.
    if (!shareLine || (isInside(angles[0], first) && isInside(angles[2], third)))
        return angles;

    std::optional<double> nearest;
    for (int turns = -MostTurns; turns <= MostTurns; ++turns)
    {
        // Where the first axis may go while the third one keeps its limits, in this turn of it.
        const auto getFirst = [&](double thirdAngle)
        { return angles[0] + std::copysign(1.0, sense) * (angles[2] + 360 * turns - thirdAngle); };
        // The braces matter: with a list, minmax returns copies, while with two temporaries it
        // would return references that dangle. Example for equal senses: angles 100 and -30 with
        // third limits 0 to 90 let the first axis go from -20 to 70.
        const auto [from, to] = std::minmax({getFirst(third.minimum), getFirst(third.maximum)});
        const double lowest = std::max(from, first.minimum);
        const double highest = std::min(to, first.maximum);
        // If the first axis is limited to -60 to 60, the example gives 60, the nearest to 100, and
        // Share then puts the third at 10. Not std::clamp, because lowest may exceed highest,
        // which clamp doesn't allow.
        const double angle = std::max(lowest, std::min(angles[0], highest));
        const auto getWay = [&](double end) { return std::abs(end - angles[0]); };
        if (lowest <= highest + tolerance && (!nearest || getWay(angle) < getWay(*nearest)))
            nearest = angle;
    }
    // The third angle may still be whole turns away from its limits, as Share doesn't add the
    // turns of the loop. Without any common range the angles stay unchanged.
    return nearest ? Share(angles, 0, *nearest) : angles;
}

} // namespace post
