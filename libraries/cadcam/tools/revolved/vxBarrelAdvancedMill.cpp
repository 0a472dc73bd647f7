/*
 * Makes a barrel mill from an arc that can be described in several ways. The public constructor
 * computes the arc's dimensions once and passes them to the private one, which derives the body
 * for the base class, resolves the corner and checks the shape. The tool keeps both the
 * definitions as given and the distances and diameters derived from them.
 */
#include <cadcam/tools/revolved/vxBarrelAdvancedMill.h>
#include <cadcam/errors/raiseas.h>
#include <cadcam/tools/revolved/defaultparts.h>
#include <cadcam/tools/revolved/flutelengths.h>
#include <cadcam/tools/revolved/millchecks.h>
#include <cadcam/values/tolerances.h>

#include <cmath>

namespace cadcam
{

namespace
{

BarrelDimensions GetDimensions(const vxBarrelAdvancedMill::Values& values)
{
    return ComputeBarrelDimensions(
        values.fluteHeight, values.axialPosition, values.radialPosition, values.profileRadius);
}

MillBody GetBody(const vxBarrelAdvancedMill::Values& values, const BarrelDimensions& dimensions)
{
    // Without a shoulder of its own, the tool gets one that continues the end of the barrel: its
    // upper diameter and flute length.
    const vxShoulderDefinitionExtender shoulder =
        values.shoulder ? *values.shoulder
                        : vxShoulderDefinitionExtender(dimensions.upperDiameter, dimensions.fluteLength, values.units);
    // Prefers the shoulder's base length when it differs from the calculated flute length only by
    // conversion, so that the two agree exactly.
    return {.diameter = dimensions.diameter,
            .fluteLength = KeepIfClose(shoulder.GetShoulderBaseLength(), dimensions.fluteLength),
            .shoulderLength = values.shoulderLength,
            .holder = values.holder,
            .arbor = values.arbor,
            .units = values.units,
            .shoulder = shoulder};
}

/// The largest corner that fits between the tip and the barrel.
double GetFullCornerRadius(const BarrelArc& barrel)
{
    const auto [x, y] = barrel.centre;
    const double radius = barrel.radius;
    // With the barrel's centre on or beyond the axis, the largest corner has its own centre on the
    // axis, and the formula solves x² + (y - r)² = (radius - r)² for r. A barrel of radius 12
    // around (-2, 8) gives -76 / -8 = 9.5. Otherwise the limit is a corner whose centre lies
    // straight above the barrel's, where r - y = radius - r.
    return x <= Rounding ? (y * y + x * x - radius * radius) / (2 * (y - radius)) : (radius + y) / 2;
}

/// @throws vxcadcamException MaximumNotAboveReference when the barrel is widest at the tip,
/// CornerReachesFullBarrelRadius or CornerOutsideBarrel when the corner doesn't fit
void CheckShape(const BarrelDimensions& dimensions, double cornerRadius)
{
    if (cornerRadius > GetFullCornerRadius(dimensions.barrel) + Rounding)
        throw vxcadcamException(codes::CornerReachesFullBarrelRadius);
    // The barrel is widest at the height of its centre, so equal diameters mean that the centre
    // lies practically at the tip.
    if (dimensions.referenceDiameter >= dimensions.diameter - Rounding)
        throw vxcadcamException(codes::MaximumNotAboveReference);
    // A corner that ends above the flutes would leave nothing of the barrel.
    if (ComputeBarrelFillet(dimensions.barrel, cornerRadius).endOnBarrel.y > dimensions.fluteLength + Rounding)
        throw vxcadcamException(codes::CornerOutsideBarrel);
}

} // namespace

vxBarrelAdvancedMill::vxBarrelAdvancedMill()
    : vxBarrelAdvancedMill(
          {.fluteHeight = {BarrelFluteHeight::UpperDiameter, 10, measures::vxUnitsFactory::Metric},
           .axialPosition = {BarrelAxialPosition::AxialDistance, 18 - std::sqrt(95), measures::vxUnitsFactory::Metric},
           .radialPosition = {BarrelRadialPosition::RadialDistance, -2, measures::vxUnitsFactory::Metric},
           .profileRadius = 12,
           .corner = {0.1, CornerRadiusType::Given},
           .shoulderLength = 30,
           .holder = defaultparts::MakeHolder(),
           .arbor = vxArborDefinition({{5, 0}, {5, 20}, {6, 30}}, measures::vxUnitsFactory::Metric),
           .units = measures::vxUnitsFactory::Metric})
{
}

// The arc is computed before the other constructor runs, so its errors keep their own codes
// instead of becoming CantMakeBarrelMill.
vxBarrelAdvancedMill::vxBarrelAdvancedMill(const Values& values) : vxBarrelAdvancedMill(values, GetDimensions(values))
{
}

vxBarrelAdvancedMill::vxBarrelAdvancedMill(const Values& values, const BarrelDimensions& dimensions)
    : ToolOf(GetBody(values, dimensions)),
      m_profileRadius(values.profileRadius),
      m_referenceDiameter(dimensions.referenceDiameter),
      m_upperDiameter(dimensions.upperDiameter),
      m_axialDistance(dimensions.barrel.centre.y),
      m_radialDistance(dimensions.barrel.centre.x),
      m_fluteHeight(values.fluteHeight),
      m_axialPosition(values.axialPosition),
      m_radialPosition(values.radialPosition)
{
    RaiseAs(codes::CantMakeBarrelMill,
            [&]
            {
                // The type Full needs the arc to find its radius, and CheckShape needs the
                // resolved radius, so this comes first.
                const MillCorner corner =
                    millchecks::ResolveCorner(values.corner, GetFullCornerRadius(dimensions.barrel));
                m_cornerRadius = corner.radius;
                m_cornerRadiusType = corner.type;
                CheckShape(dimensions, m_cornerRadius);
                // A flute length beyond the point where the arc crosses the axis gives a negative
                // diameter. The slack still allows a barrel that ends in a point.
                if (m_upperDiameter < -DimensionSlack)
                    throw vxcadcamException(codes::InvalidUpperDiameter);
                // At the height of the tip the arc must still be outside the axis.
                if (m_referenceDiameter <= Rounding)
                    throw vxcadcamException(codes::NegativeReferenceDiameter);
            });
}

} // namespace cadcam
