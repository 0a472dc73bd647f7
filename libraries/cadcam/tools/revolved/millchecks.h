#pragma once

#include <cadcam/tools/revolved/MillCorner.h>

/// Checks that several kinds of mills, drills and taps share. Angles are in degrees.
namespace cadcam::millchecks
{

/// Allows values of any size.
/// @throws vxcadcamException InvalidTool for one that isn't finite
void CheckFinite(double value);

/// @throws vxcadcamException InvalidToolDiameter for a diameter of 0
void CheckDiameter(double diameter);

/// @throws vxcadcamException NegativeCornerRadius for a radius below 0
void CheckCornerRadius(double radius);

/// @throws vxcadcamException CornerExceedsDiameter for a corner wider than half the mill
void CheckCornerFitsDiameter(double cornerRadius, double diameter);

/// @throws vxcadcamException InvalidTaperAngle outside 0.1 to 89, or to the other limit
void CheckTaperAngle(double angle, double largest = 89);

/// @throws vxcadcamException InvalidTipAngle outside 1 to 180
void CheckTipAngle(double angle);

struct DrillTip
{
    double angle;
    double diameter;
};
/// @throws vxcadcamException TipMissesShoulder when the cone of the tip is longer than the tool
void CheckTipFits(const DrillTip& tip, double shoulderLength);

/// Puts in the radius that the type stands for. A given one of practically nothing is none.
/// @param fullRadius that of the kind of mill
/// @throws vxcadcamException UnknownCornerType for an unknown type, NegativeCornerRadius for a given radius that isn't
/// finite
[[nodiscard]] MillCorner ResolveCorner(const MillCorner& corner, double fullRadius);

} // namespace cadcam::millchecks
