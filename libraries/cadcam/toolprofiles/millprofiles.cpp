#include <cadcam/toolprofiles/finishoutline.h>
#include <cadcam/tools/revolved/degrees.h>
#include <cadcam/values/tolerances.h>

#include <misc/numbers/angles.h>

#include <algorithm>
#include <cmath>

namespace cadcam
{

namespace
{

/// An end that is an arc of a large radius about a flat disc, with a rounded corner.
struct ConvexEnd
{
    double tipRadius;
    double flatRadius;
    double cornerRadius;
};

ShaftProfiles DrawConvexEnd(const vxTypedRevolvedTool& tool, const ConvexEnd& end, double inset)
{
    const double radius = GetInsetRadius(tool, inset);
    const double tipRadius = end.tipRadius - inset;
    const double cornerRadius = ReduceRadius(end.cornerRadius, inset);

    // The corner touches the tip's arc from inside, so that the centres of both are in line with the touching point.
    const double width = radius - cornerRadius - end.flatRadius;
    const double distance = tipRadius - cornerRadius;
    const double drop = std::sqrt(std::max(0.0, distance * distance - width * width));
    const double sweep = std::atan2(width, drop) / misc::RadiansPerDegree;

    OutlinePen pen({0, inset});
    pen.LineTo({end.flatRadius, inset});
    pen.Corner(tipRadius, sweep);
    pen.ArcTo({radius, end.tipRadius - drop}, {radius - cornerRadius, end.tipRadius - drop});
    return FinishWithShank(std::move(pen), tool, inset);
}

} // namespace

ShaftProfiles GetShaftProfiles(const vxEndMill& tool, double inset)
{
    OutlinePen pen({0, inset});
    pen.LineTo({GetInsetRadius(tool, inset), inset});
    return FinishWithShank(std::move(pen), tool, inset);
}

ShaftProfiles GetShaftProfiles(const vxBullMill& tool, double inset)
{
    OutlinePen pen({0, inset});
    pen.RoundedEnd(GetInsetRadius(tool, inset), ReduceRadius(tool.GetCornerRadius(), inset), 90);
    return FinishWithShank(std::move(pen), tool, inset);
}

ShaftProfiles GetShaftProfiles(const vxSpherMill& tool, double inset)
{
    OutlinePen pen({0, inset});
    pen.Corner(GetInsetRadius(tool, inset, u"profile tolerance larger than toolRadius or cornerRadius"), 90);
    return FinishWithShank(std::move(pen), tool, inset);
}

ShaftProfiles GetShaftProfiles(const vxLolMill& tool, double inset)
{
    const double radius = GetInsetRadius(tool, inset);
    const double neckRadius = tool.GetOutsideDiameter() / 2 - inset;
    OutlinePen pen({0, inset});
    pen.Corner(radius, 180 - std::asin(std::clamp(neckRadius / radius, 0.0, 1.0)) / misc::RadiansPerDegree);
    return FinishWithNeck(std::move(pen), tool, inset);
}

ShaftProfiles GetShaftProfiles(const vxSlotMill& tool, double inset)
{
    const double radius = GetInsetRadius(tool, inset);
    const double cornerRadius = ReduceRadius(tool.GetCornerRadius(), inset);
    const double discTop = std::max(inset, tool.GetCuttingPartLength() - inset);
    OutlinePen disc({0, inset});
    disc.RoundedEnd(radius, cornerRadius, 90);
    disc.FlankTo(discTop - cornerRadius);
    disc.Arc({radius - cornerRadius, disc.GetEnd().y}, cornerRadius, 0, 90);

    OutlinePen neck({ReduceRadius(tool.GetShoulderDefinition().GetShoulderDiameter() / 2, inset), discTop});
    if (tool.GetShaftLength() > tool.GetCuttingPartLength())
        neck.FlankTo(tool.GetShaftLength());
    return {disc.GetOutline(), neck.GetOutline()};
}

ShaftProfiles GetShaftProfiles(const vxDoveMill& tool, double inset)
{
    OutlinePen pen({0, inset});
    pen.RoundedEnd(GetInsetRadius(tool, inset), ReduceRadius(tool.GetCornerRadius(), inset), 90 + tool.GetTaperAngle());
    pen.FlankTo(tool.GetCuttingPartLength(), -tool.GetTaperAngle());
    return FinishWithShank(std::move(pen), tool, inset);
}

ShaftProfiles GetShaftProfiles(const vxChamferMill& tool, double inset)
{
    const double radius = ReduceRadius(tool.GetDiameter() / 2, inset); // the tip may be pointed
    const double cornerRadius = ReduceRadius(tool.GetCornerRadius(), inset);
    const double sweep = 90 - tool.GetTaperAngle();
    OutlinePen pen({0, inset});
    // The corner touches the end and the flank, which would meet at the radius.
    pen.LineTo({radius - cornerRadius * degrees::Tan(sweep / 2), inset});
    pen.Corner(cornerRadius, sweep);
    pen.ConeTo(tool.GetOutsideDiameter() / 2 - inset, tool.GetTaperAngle());
    return FinishWithShank(std::move(pen), tool, inset);
}

ShaftProfiles GetShaftProfiles(const vxTaperMill& tool, double inset)
{
    const double radius = ReduceRadius(tool.GetDiameter() / 2, inset); // the tip may be pointed
    OutlinePen pen({0, inset});
    pen.RoundedEnd(radius, ReduceRadius(tool.GetCornerRadius(), inset), 90 - tool.GetTaperAngle());
    pen.FlankTo(tool.HasCustomShoulder() ? tool.GetCuttingPartLength() : tool.GetShaftLength(), tool.GetTaperAngle());
    return FinishWithShank(std::move(pen), tool, inset);
}

ShaftProfiles GetShaftProfiles(const vxRadMill& tool, double inset)
{
    const double radius = GetInsetRadius(tool, inset);
    const double cornerRadius = ReduceRadius(tool.GetCornerRadius(), inset);
    OutlinePen pen({0, inset});
    pen.LineTo({radius, inset});
    pen.Arc({radius + cornerRadius, inset}, cornerRadius, 180, -90);
    return FinishStraight(std::move(pen), tool);
}

ShaftProfiles GetShaftProfiles(const vxFaceMill& tool, double inset)
{
    OutlinePen pen({0, inset});
    pen.LineTo({GetInsetRadius(tool, inset), inset});
    pen.Corner(ReduceRadius(tool.GetCornerRadius(), inset), 90 - tool.GetTaperAngle());
    pen.ConeTo(tool.GetOutsideDiameter() / 2 - inset, tool.GetTaperAngle());
    return FinishStraight(std::move(pen), tool);
}

ShaftProfiles GetShaftProfiles(const vxConvexTipMill& tool, double inset)
{
    const double fullRadius = tool.GetDiameter() / 2;
    const double flatRadius = tool.GetFlatnessRadius() * (fullRadius - inset) / fullRadius;
    if (fullRadius - inset - tool.GetCornerRadius() < flatRadius - Rounding)
        throw misc::vxException(0, u"profile flathnes to large");
    return DrawConvexEnd(tool, {tool.GetConvexTipRadius(), flatRadius, tool.GetCornerRadius()}, inset);
}

ShaftProfiles GetShaftProfiles(const vxBarrelLensMill& tool, double inset)
{
    if (tool.GetDiameter() / 2 - inset - tool.GetCornerRadius() < -Rounding)
        throw misc::vxException(0, u"Corner radius too large");
    return DrawConvexEnd(tool, {tool.GetProfileRadius(), 0, tool.GetCornerRadius()}, inset);
}

} // namespace cadcam
