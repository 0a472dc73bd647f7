/*
 * Refuses dimensions that mills, drills and taps can't have, each check with its own error code,
 * and settles the radius of a corner. The functions keep no state. Several conditions are negated
 * comparisons, so that NaN fails them as well.
 */
#include <cadcam/tools/revolved/millchecks.h>
#include <cadcam/errors/vxcadcamException.h>
#include <cadcam/tools/revolved/degrees.h>
#include <cadcam/values/tolerances.h>

#include <cmath>

namespace cadcam::millchecks
{

void CheckFinite(double value)
{
    if (!std::isfinite(value))
        throw vxcadcamException(codes::InvalidTool);
}

void CheckDiameter(double diameter)
{
    if (diameter == 0.0)
        throw vxcadcamException(codes::InvalidToolDiameter);
}

void CheckCornerRadius(double radius)
{
    // The slack lets through a zero that has become slightly negative by rounding.
    if (!(radius >= -DimensionSlack))
        throw vxcadcamException(codes::NegativeCornerRadius);
}

void CheckCornerFitsDiameter(double cornerRadius, double diameter)
{
    if (!(2 * cornerRadius - DimensionSlack <= diameter))
        throw vxcadcamException(codes::CornerExceedsDiameter);
}

void CheckTaperAngle(double angle, double largest)
{
    if (!(angle >= 0.1 && angle <= largest))
        throw vxcadcamException(codes::InvalidTaperAngle);
}

void CheckTipAngle(double angle)
{
    if (!(angle >= 1 && angle <= 180))
        throw vxcadcamException(codes::InvalidTipAngle);
}

void CheckTipFits(const DrillTip& tip, double shoulderLength)
{
    // The cone is as high as its radius divided by the tangent of half the angle: 10 wide at 90
    // degrees gives 5 / tan(45°) = 5.
    if (!(tip.diameter / 2 / degrees::Tan(tip.angle / 2) <= shoulderLength + DimensionSlack))
        throw vxcadcamException(codes::TipMissesShoulder);
}

MillCorner ResolveCorner(const MillCorner& corner, double fullRadius)
{
    switch (corner.type)
    {
    case CornerRadiusType::None:
        // Drops a radius that was handed in along with this type.
        return {};
    case CornerRadiusType::Given:
        if (!std::isfinite(corner.radius))
            throw vxcadcamException(codes::NegativeCornerRadius);
        // A negative radius beyond the slack is returned unchanged, so the caller has to check it.
        return std::abs(corner.radius) <= DimensionSlack ? MillCorner() : corner;
    case CornerRadiusType::Full:
        return {fullRadius, corner.type};
    }
    // Reached by numbers outside the enum, which callers may hand in.
    throw vxcadcamException(codes::UnknownCornerType);
}

} // namespace cadcam::millchecks
