/*
 * Builds a mill from a ball, a leaning arc and a smaller arc that ends at the widest place. Before
 * the base class is built, the values are gathered in a BarrelTaper, checked, and turned into the
 * height up to which the flutes must reach. The constructor doesn't wrap failures in a common
 * code, so each check's own code reaches the caller.
 */
#include <cadcam/tools/revolved/vxBarrelTaperMill.h>
#include <cadcam/errors/vxcadcamException.h>
#include <cadcam/tools/revolved/barrelgeometry.h>
#include <cadcam/tools/revolved/defaultparts.h>
#include <cadcam/tools/revolved/flutelengths.h>
#include <cadcam/tools/revolved/millchecks.h>
#include <cadcam/values/tolerances.h>

namespace cadcam
{

namespace
{

void CheckValues(const BarrelTaper& taper)
{
    if (taper.diameter <= DimensionSlack)
        throw vxcadcamException(codes::UpperDiameterNotPositive);
    millchecks::CheckTaperAngle(taper.taperAngle);
    if (taper.cornerRadius <= DimensionSlack)
        throw vxcadcamException(codes::BarrelCornerNotPositive);
    if (taper.profileRadius <= DimensionSlack)
        throw vxcadcamException(codes::InvalidProfileRadius);
    if (!(taper.upperFilletRadius > DimensionSlack))
        throw vxcadcamException(codes::UpperFilletNotPositive);
    // The ball has to be narrower than the tool, or no room is left for the arcs beside it.
    if (2 * taper.cornerRadius >= taper.diameter - Rounding)
        throw vxcadcamException(codes::BarrelCornerTooLarge);
    // The smaller arc may be as large as half the diameter, which puts its centre on the axis: the
    // default has 2 * 8 = 16 for a diameter of 16.
    if (taper.diameter >= 2 * taper.profileRadius - Rounding || 2 * taper.upperFilletRadius > taper.diameter + Rounding)
        throw vxcadcamException(codes::BarrelProfileTooSmall);
}

/// @throws vxcadcamException when the values don't fit
double GetWidestHeight(double diameter, const vxBarrelTaperMill::Values& values)
{
    const BarrelTaper taper{
        diameter, values.taperAngle, values.cornerRadius, values.profileRadius, values.upperFilletRadius};
    CheckValues(taper);
    // The smaller arc is widest level with its centre, so the height of that centre is the one
    // wanted. CheckValues has to come first, as the geometry is computed from its values.
    return ComputeBarrelTaperGeometry(taper).upperFilletCentre.y;
}

} // namespace

vxBarrelTaperMill::vxBarrelTaperMill()
    : vxBarrelTaperMill(
          defaultparts::MakeMill(
              {.diameter = 16, .fluteLength = 0, .shoulderLength = 30, .arbor = {{5, 0}, {5, 20}, {6, 30}}}),
          {.taperAngle = 20, .cornerRadius = 4, .profileRadius = 500, .upperFilletRadius = 8})
{
}

vxBarrelTaperMill::vxBarrelTaperMill(const MillBody& body, const Values& values)
    : ToolOf(WithFlutesUpTo(GetWidestHeight(body.diameter, values), body)),
      m_taperAngle(values.taperAngle),
      m_cornerRadius(values.cornerRadius),
      m_profileRadius(values.profileRadius),
      m_upperFilletRadius(values.upperFilletRadius)
{
}

} // namespace cadcam
