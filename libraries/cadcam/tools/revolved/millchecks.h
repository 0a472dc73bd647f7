#pragma once

#include <cadcam/tools/revolved/MillCorner.h>

/// Checks that several kinds of mills, drills and taps share. Angles are in degrees.
namespace cadcam::millchecks
{

/// @throws vxcadcamException 2105 for a diameter of 0
void CheckDiameter(double diameter);

/// @throws vxcadcamException 2163 for a radius below 0
void CheckCornerRadius(double radius);

/// @throws vxcadcamException 2117 for a corner wider than half the mill
void CheckCornerFitsDiameter(double cornerRadius, double diameter);

/// @throws vxcadcamException 2122 outside 0.1 to 89, or to the other limit
void CheckTaperAngle(double angle, double largest = 89);

/// @throws vxcadcamException 2113 outside 1 to 180
void CheckTipAngle(double angle);

struct DrillTip
{
    double angle;
    double diameter;
};
/// @throws vxcadcamException 2112 when the cone of the tip is longer than the tool
void CheckTipFits(const DrillTip& tip, double shoulderLength);

/// Puts in the radius that the type stands for. A given one of practically nothing is none.
/// @param fullRadius that of the kind of mill
/// @throws vxcadcamException 2109 for an unknown type
[[nodiscard]] MillCorner ResolveCorner(const MillCorner& corner, double fullRadius);

} // namespace cadcam::millchecks
