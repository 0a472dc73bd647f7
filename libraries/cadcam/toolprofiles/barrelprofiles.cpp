#include <cadcam/toolprofiles/finishoutline.h>
#include <cadcam/tools/revolved/barrelgeometry.h>

namespace cadcam
{

namespace
{

using Point = OutlinePen::Point;

Point MoveUp(const Point& point, double height)
{
    return {point.x, point.y + height};
}

/// The arc of the barrel where the inset tool has it: its tip stands at height 0.
template <class Tool>
BarrelArc GetInsetBarrel(const Tool& tool, double inset)
{
    return {tool.GetProfileRadius() - inset, {tool.GetRadialDistance(), tool.GetAxialDistance() - inset}};
}

/// A flat end, a rounded corner, and the barrel up to the height where it has its upper diameter.
template <class Tool>
ShaftProfiles DrawBarrel(const Tool& tool, double upperHeight, decltype(&ComputeBarrelFillet) computeFillet,
                         double inset)
{
    GetInsetRadius(tool, inset); // raises when nothing is left
    const BarrelArc barrel = GetInsetBarrel(tool, inset);
    const BarrelFillet fillet = computeFillet(barrel, ReduceRadius(tool.GetCornerRadius(), inset));
    OutlinePen pen({0, inset});
    pen.LineTo(MoveUp(fillet.startOnTip, inset));
    pen.ArcTo(MoveUp(fillet.endOnBarrel, inset), MoveUp(fillet.centre, inset));
    pen.ArcTo({tool.GetUpperDiameter() / 2 - inset, upperHeight}, MoveUp(barrel.centre, inset));
    return FinishWithShank(std::move(pen), tool, inset);
}

} // namespace

ShaftProfiles GetShaftProfiles(const vxBarrelMill& tool, double inset)
{
    return DrawBarrel(tool, tool.GetCuttingPartLength(), &ComputeBarrelMillFillet, inset);
}

ShaftProfiles GetShaftProfiles(const vxBarrelAdvancedMill& tool, double inset)
{
    return DrawBarrel(tool, tool.GetCuttingPartLength(), &ComputeBarrelFillet, inset);
}

ShaftProfiles GetShaftProfiles(const vxBarrelTangentMill& tool, double inset)
{
    return DrawBarrel(tool, tool.GetAxialDistance(), &ComputeBarrelFillet, inset);
}

ShaftProfiles GetShaftProfiles(const vxBarrelTaperMill& tool, double inset)
{
    const double radius = GetInsetRadius(tool, inset);
    const double ballRadius = tool.GetCornerRadius() - inset;
    const BarrelTaperGeometry taper =
        ComputeBarrelTaperGeometry({.diameter = 2 * radius,
                                    .taperAngle = tool.GetTaperAngle(),
                                    .cornerRadius = ballRadius,
                                    .profileRadius = tool.GetProfileRadius() - inset,
                                    .upperFilletRadius = tool.GetUpperFilletRadius() - inset});
    const Point filletCentre = MoveUp(taper.upperFilletCentre, inset);
    OutlinePen pen({0, inset});
    pen.ArcTo(MoveUp(taper.startOnBall, inset), {0, inset + ballRadius});
    pen.ArcTo(MoveUp(taper.endOnFillet, inset), MoveUp(taper.barrel.centre, inset));
    pen.ArcTo({radius, filletCentre.y}, filletCentre);
    return FinishWithShank(std::move(pen), tool, inset);
}

} // namespace cadcam
