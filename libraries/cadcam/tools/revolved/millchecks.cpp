#include <cadcam/tools/revolved/millchecks.h>
#include <cadcam/errors/vxcadcamException.h>
#include <cadcam/tools/revolved/degrees.h>

#include <cmath>

namespace cadcam::millchecks
{

namespace
{

constexpr double Slack = 1e-6;

} // namespace

void CheckDiameter(double diameter)
{
    if (diameter == 0.0)
        throw vxcadcamException(codes::InvalidToolDiameter);
}

void CheckCornerRadius(double radius)
{
    if (radius < -Slack)
        throw vxcadcamException(codes::NegativeCornerRadius);
}

void CheckCornerFitsDiameter(double cornerRadius, double diameter)
{
    if (2 * cornerRadius - Slack > diameter)
        throw vxcadcamException(codes::CornerExceedsDiameter);
}

void CheckTaperAngle(double angle, double largest)
{
    if (!(angle >= 0.1 && angle <= largest))
        throw vxcadcamException(codes::InvalidTaperAngle);
}

void CheckTipAngle(double angle)
{
    if (angle < 1 || angle > 180)
        throw vxcadcamException(codes::InvalidTipAngle);
}

void CheckTipFits(const DrillTip& tip, double shoulderLength)
{
    if (tip.diameter / 2 / degrees::Tan(tip.angle / 2) > shoulderLength + Slack)
        throw vxcadcamException(codes::TipMissesShoulder);
}

MillCorner ResolveCorner(const MillCorner& corner, double fullRadius)
{
    switch (corner.type)
    {
    case CornerRadiusType::None:
        return {};
    case CornerRadiusType::Given:
        return std::abs(corner.radius) <= Slack ? MillCorner() : corner;
    case CornerRadiusType::Full:
        return {fullRadius, corner.type};
    }
    throw vxcadcamException(codes::UnknownCornerType);
}

} // namespace cadcam::millchecks
