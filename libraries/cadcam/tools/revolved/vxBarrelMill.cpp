#include <cadcam/errors/raiseas.h>
#include <cadcam/tools/revolved/defaultparts.h>
#include <cadcam/tools/revolved/millchecks.h>
#include <cadcam/tools/revolved/vxBarrelMill.h>

#include <algorithm>
#include <cmath>

namespace cadcam
{

namespace
{

constexpr double Slack = 1e-6;

double Square(double value)
{
    return value * value;
}

vxShoulderDefinitionExtender GetShoulder(const MillBody& body, double upperDiameter)
{
    return body.shoulder ? *body.shoulder : vxShoulderDefinitionExtender(upperDiameter, body.fluteLength, body.units);
}

/// Where the flank is widest.
/// @throws vxcadcamException 2313 when it reaches no such place between the tip and the flute length
double GetWidestHeight(const MillBody& body, const vxBarrelMill::Values& values)
{
    const double radius = values.profileRadius;
    const double square = Square(radius) - Square(values.upperDiameter / 2 + radius - body.diameter / 2);
    const double height = body.fluteLength - std::sqrt(std::max(0.0, square));
    if (square < -1e-12 || height < Slack || radius - height < Slack)
        throw vxcadcamException(2313);
    return height;
}

/// @throws vxcadcamException 2314 or 2315 when the corner doesn't fit between the axis, the tip and the flank
void CheckCorner(double diameter, const vxBarrelMill::Values& values, double widestHeight)
{
    const double radius = values.profileRadius;
    if (values.cornerRadius > radius)
        throw vxcadcamException(2314);
    if (values.cornerRadius > widestHeight)
        throw vxcadcamException(2315);
    const double cornerX = diameter / 2 - radius +
                           std::sqrt(Square(radius - values.cornerRadius) - Square(widestHeight - values.cornerRadius));
    if (cornerX < 0)
        throw vxcadcamException(2315);
}

} // namespace

vxBarrelMill::vxBarrelMill()
    : vxBarrelMill(defaultparts::MakeMill(
                       {.diameter = 20, .fluteLength = 18, .shoulderLength = 30, .arbor = {{5, 0}, {5, 20}, {6, 30}}}),
                   {.upperDiameter = 10, .cornerRadius = 0.1, .profileRadius = 12})
{
}

vxBarrelMill::vxBarrelMill(const MillBody& body, const Values& values)
    : ToolOf(body, GetShoulder(body, values.upperDiameter)),
      m_upperDiameter(values.upperDiameter),
      m_cornerRadius(values.cornerRadius),
      m_profileRadius(values.profileRadius)
{
    RaiseAs(2167,
            [&]
            {
                if (m_upperDiameter < Slack)
                    throw vxcadcamException(2309);
                if (body.fluteLength < Slack)
                    throw vxcadcamException(2310);
                if (m_upperDiameter - body.diameter > Slack)
                    throw vxcadcamException(2312);
                CheckCorner(body.diameter, values, GetWidestHeight(body, values));
                millchecks::CheckCornerRadius(m_cornerRadius);
            });
}

double vxBarrelMill::GetAxialDistance() const
{
    const double width = m_upperDiameter / 2 - GetRadialDistance();
    return GetCuttingPartLength() - std::sqrt(std::max(0.0, Square(m_profileRadius) - Square(width)));
}

} // namespace cadcam
