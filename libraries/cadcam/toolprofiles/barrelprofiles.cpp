#include <cadcam/toolprofiles/finishoutline.h>
#include <cadcam/tools/revolved/barrelgeometry.h>

#include <algorithm>

namespace cadcam
{

namespace
{

using Point = OutlinePen::Point;

Point MoveUp(const Point& point, double height)
{
    return {point.x, point.y + height};
}

/// The point moved by that distance.
Point MoveTowards(const Point& target, const Point& point, double distance)
{
    const Point way = target - point;
    return point + (distance / GetLength(way)) * way;
}

/// Where the barrel is that far from the axis, below its centre.
Point GetLowerPlace(const BarrelArc& barrel, double radius)
{
    return {radius, barrel.centre.y - GetHalfChord(barrel.radius, radius - barrel.centre.x).value_or(0)};
}

/// The arc of the barrel where the inset tool has it: its tip stands at height 0.
template <class Tool>
BarrelArc GetInsetBarrel(const Tool& tool, double inset)
{
    return {tool.GetProfileRadius() - inset, {tool.GetRadialDistance(), tool.GetAxialDistance() - inset}};
}

/// Where the barrel ends: at the height where the tool has its upper diameter, or at its own top below.
template <class Tool>
Point GetUpperEnd(const Tool& tool, double height, double inset)
{
    const double rise = height - tool.GetAxialDistance();
    const double radius = tool.GetProfileRadius();
    const double narrowing = GetHalfChord(radius, rise).value_or(0) - GetHalfChord(radius - inset, rise).value_or(0);
    return {tool.GetUpperDiameter() / 2 - narrowing, tool.GetAxialDistance() + std::min(rise, radius - inset)};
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
    pen.ArcTo(GetUpperEnd(tool, upperHeight, inset), MoveUp(barrel.centre, inset));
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
    const BarrelTaperGeometry taper = ComputeBarrelTaperGeometry({.diameter = tool.GetDiameter(),
                                                                  .taperAngle = tool.GetTaperAngle(),
                                                                  .cornerRadius = tool.GetCornerRadius(),
                                                                  .profileRadius = tool.GetProfileRadius(),
                                                                  .upperFilletRadius = tool.GetUpperFilletRadius()});
    // All arcs keep their centres. Where the inset takes a whole one, the barrel goes on.
    const BarrelArc barrel = {taper.barrel.radius - inset, taper.barrel.centre};
    const bool hasBall = tool.GetCornerRadius() > inset;
    OutlinePen pen(hasBall ? Point{0, inset} : GetLowerPlace(barrel, 0));
    if (hasBall)
        pen.ArcTo(MoveTowards(barrel.centre, taper.startOnBall, inset), {0, tool.GetCornerRadius()});
    if (tool.GetUpperFilletRadius() > inset)
    {
        pen.ArcTo(MoveTowards(barrel.centre, taper.endOnFillet, inset), barrel.centre);
        pen.ArcTo({radius, taper.upperFilletCentre.y}, taper.upperFilletCentre);
    }
    else
        pen.ArcTo(GetLowerPlace(barrel, radius), barrel.centre);
    return FinishWithShank(std::move(pen), tool, inset);
}

} // namespace cadcam
