/*
 * Finds the angle of a single rotary axis for a tool direction and builds the posted move with it.
 * GetAngle may put the preferred start angle in place of the computed one; an axis that may stand
 * anywhere then still passes through SettleFreeAngle.
 */
#include <post/builders/vx4axRotaryMoveBuilder.h>

#include <post/kinematics/rotaryangles.h>

#include <cadcam/values/tolerances.h>

#include <misc/numbers/angles.h>

#include <algorithm>
#include <cmath>

namespace post
{

vxPosted4axMove vx4axRotaryMoveBuilder::BuildCandidate(const cadcam::vxCNCMove& source, const MoveNotes& notes) const
{
    const double angle = GetAngle(source.GetOrientation());
    return Build(source, notes, {IsAnyAngleRight() ? SettleFreeAngle(angle, 0) : angle});
}

bool vx4axRotaryMoveBuilder::IsAnyAngleRight() const
{
    const double cosine = Dot(GetMachine().GetSpindleDirection(), GetMachine().GetRotaryAxes().front().direction);
    // Takes parallel and opposite directions alike, as long as both have the length 1.
    return std::abs(std::abs(cosine) - 1) <= cadcam::Rounding;
}

double vx4axRotaryMoveBuilder::GetAngle(const Point& toolDirection) const
{
    const vxQDLParam& parameters = GetParameters();
    constexpr double SmallestTolerance = 1e-6; // the places of a simulated machine are floats
    const double tolerance = std::max(parameters.toolpathTolerance, SmallestTolerance);
    const double angle = vxRotaryAngleUtils::Get4axAngle(GetMachine(), toolDirection, tolerance);
    if (!parameters.startRotationAngleEnable)
        return angle;

    const double preferred = parameters.preferredStartAngle;
    // An equal angle is replaced, too, for its whole turns: computed 10 with preferred 370 gives
    // 370.
    return IsAnyAngleRight() || misc::AngleDistance(angle, preferred) <= cadcam::Rounding ? preferred : angle;
}

} // namespace post
