/*
 * Draws the outlines of drilling and boring tools from the tip upwards. Each function first
 * reduces the radii by the inset and starts the pen at that height on the axis, then adds tip and
 * flanks and hands the pen over to be finished. The order of pen calls matters, since each
 * continues from the last end.
 */
#include <cadcam/toolprofiles/finishoutline.h>
#include <cadcam/tools/revolved/degrees.h>

#include <misc/numbers/angles.h>

#include <algorithm>
#include <cmath>

namespace cadcam
{

namespace
{

/// A cone whose tip may be rounded, and straight flanks. A tip with a large radius reaches them before there is a cone.
template <class Tool>
ShaftProfiles DrawCone(const Tool& tool, double tipRadius, double inset)
{
    const double radius = GetInsetRadius(tool, inset);
    const double reducedTipRadius = ReduceRadius(tipRadius, inset);
    // The sweep at which the rounding reaches the flank: radius 5 and tip radius 10 give 30
    // degrees. A tip radius of 0 makes the quotient infinite, which is cut to 1, and Corner then
    // draws nothing.
    const double upToFlank = std::asin(std::min(radius / reducedTipRadius, 1.0)) / misc::RadiansPerDegree;
    OutlinePen pen({0, inset});
    // At 90 degrees less half the tip angle the arc runs in the direction of the cone, so they
    // join smoothly. If the flank comes first, ConeTo adds nothing.
    pen.Corner(reducedTipRadius, std::min(90 - tool.GetTipAngle() / 2, upToFlank));
    pen.ConeTo(radius, tool.GetTipAngle() / 2);
    return FinishStraight(std::move(pen), tool);
}

} // namespace

ShaftProfiles GetShaftProfiles(const vxDrill& tool, double inset)
{
    OutlinePen pen({0, inset});
    pen.ConeTo(GetInsetRadius(tool, inset), tool.GetTipAngle() / 2);
    return FinishWithShank(std::move(pen), tool, inset);
}

ShaftProfiles GetShaftProfiles(const vxSpotDrill& tool, double inset)
{
    return DrawCone(tool, 0, inset);
}

ShaftProfiles GetShaftProfiles(const vxCSink& tool, double inset)
{
    return DrawCone(tool, tool.GetCornerRadius(), inset);
}

ShaftProfiles GetShaftProfiles(const vxTapTool& tool, double inset)
{
    return DrawCone(tool, tool.GetCornerRadius(), inset);
}

ShaftProfiles GetShaftProfiles(const vxCtrDrill& tool, double inset)
{
    const double radius = GetInsetRadius(tool, inset);
    const double pilotRadius = ReduceRadius(tool.GetPilotDiameter() / 2, inset);
    const double pilotTop = tool.GetPilotLength();
    const double tipAngle = tool.GetTipAngle() / 2;
    OutlinePen pen({0, inset});
    // The pilot may be shorter than its tip, which then ends at a step.
    pen.ConeTo(std::min(pilotRadius, (pilotTop - inset) * degrees::Tan(tipAngle)), tipAngle);
    pen.FlankTo(pilotTop);
    // With pilot radius 2, length 1, half tip angle 59 and no inset, the tip reaches only 1.66 at
    // height 1, and this draws the step to 2. Otherwise the line has no length and is left out.
    pen.LineTo({pilotRadius, pen.GetEnd().y});
    pen.ConeTo(radius, tool.GetShoulderAngle() / 2);
    return FinishStraight(std::move(pen), tool);
}

ShaftProfiles GetShaftProfiles(const vxCntrBore& tool, double inset)
{
    OutlinePen pen({0, inset});
    pen.LineTo({GetInsetRadius(tool, inset, u"profile tolerance larger than toolRadius or cornerRadius"), inset});
    return FinishStraight(std::move(pen), tool);
}

ShaftProfiles GetShaftProfiles(const vxReamer& tool, double inset)
{
    const double radius = GetInsetRadius(tool, inset);
    // The same amount goes inwards and upwards, which makes 45 degrees. Radius 5 and ratio 0.2
    // give a chamfer of 1; the clamp keeps it from crossing the axis.
    const double chamfer = radius * std::clamp(tool.GetTipChamferRatio(), 0.0, 1.0);
    OutlinePen pen({0, inset});
    pen.LineTo({radius - chamfer, inset});
    pen.LineTo({radius, inset + chamfer});
    return FinishWithShank(std::move(pen), tool, inset);
}

ShaftProfiles GetShaftProfiles(const vxBoreBar& tool, double inset)
{
    OutlinePen pen({0, inset});
    // The extra sweep turns the corner past vertical, so it meets the inward leaning flank without
    // a kink: a taper of 5 needs 95 degrees.
    pen.RoundedEnd(GetInsetRadius(tool, inset), ReduceRadius(tool.GetCornerRadius(), inset), 90 + tool.GetTaperAngle());
    pen.FlankTo(tool.GetCuttingPartLength(), -tool.GetTaperAngle());
    return FinishStraight(std::move(pen), tool);
}

} // namespace cadcam
