/*
 * Builds a mill whose flank is an arc, and derives the height of the arc's centre from the
 * diameters, the radius and the cutting length. That height isn't stored but worked out on each
 * call, from members the checks also read, so the checks run in the constructor's body. The flank
 * is checked before the corner that has to fit it.
 */
#include <cadcam/tools/revolved/vxBarrelMill.h>
#include <cadcam/errors/raiseas.h>
#include <cadcam/tools/revolved/barrelgeometry.h>
#include <cadcam/tools/revolved/defaultparts.h>
#include <cadcam/tools/revolved/millchecks.h>
#include <cadcam/values/tolerances.h>

namespace cadcam
{

namespace
{

vxShoulderDefinitionExtender GetShoulder(const MillBody& body, double upperDiameter)
{
    return body.shoulder ? *body.shoulder : vxShoulderDefinitionExtender(upperDiameter, body.fluteLength, body.units);
}

/// How far the flank rises above its widest place; nothing when it doesn't reach the upper diameter.
std::optional<double> GetRise(const vxBarrelMill& mill)
{
    // The second argument is measured from the arc's centre: by default 5 - (10 - 12) = 7, which
    // with a radius of 12 gives a rise of sqrt(144 - 49), about 9.75.
    return GetHalfChord(mill.GetProfileRadius(), mill.GetUpperDiameter() / 2 - mill.GetRadialDistance());
}

/// @throws vxcadcamException ImpossibleBarrel unless the flank is widest between the tip and the flute length
void CheckFlank(const vxBarrelMill& mill)
{
    const double height = mill.GetAxialDistance();
    // The arc reaches down to the tip only if its radius exceeds the height of its centre: by
    // default 12 against 18 - 9.75 = 8.25.
    if (!GetRise(mill) || height < DimensionSlack || mill.GetProfileRadius() - height < DimensionSlack)
        throw vxcadcamException(codes::ImpossibleBarrel);
}

/// @throws vxcadcamException CornerExceedsProfileRadius or CornerOutsideBarrel when the corner doesn't fit between the
/// axis, the tip and the flank
void CheckCorner(const vxBarrelMill& mill)
{
    const double radius = mill.GetCornerRadius();
    if (radius > mill.GetProfileRadius())
        throw vxcadcamException(codes::CornerExceedsProfileRadius);
    const BarrelArc flank = {mill.GetProfileRadius(), {mill.GetRadialDistance(), mill.GetAxialDistance()}};
    // A corner larger than the height of the widest place would extend past it, and a centre with
    // negative x would lie beyond the axis.
    if (radius > flank.centre.y || ComputeBarrelMillFillet(flank, radius).centre.x < 0)
        throw vxcadcamException(codes::CornerOutsideBarrel);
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
    RaiseAs(codes::CantMakeBarrelMill,
            [&]
            {
                if (m_upperDiameter < DimensionSlack)
                    throw vxcadcamException(codes::UpperDiameterNotPositive);
                if (body.fluteLength < DimensionSlack)
                    throw vxcadcamException(codes::FluteLengthNotPositive);
                if (m_upperDiameter - body.diameter > DimensionSlack)
                    throw vxcadcamException(codes::MaximumDiameterNotLargest);
                CheckFlank(*this);
                CheckCorner(*this);
                millchecks::CheckCornerRadius(m_cornerRadius);
            });
}

double vxBarrelMill::GetAxialDistance() const
{
    // Without a rise the whole cutting length is returned; CheckFlank asks GetRise itself and so
    // still refuses such a tool.
    return GetCuttingPartLength() - GetRise(*this).value_or(0);
}

} // namespace cadcam
