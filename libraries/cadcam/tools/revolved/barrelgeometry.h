#pragma once

#include <cadcam/tools/revolved/BarrelDefinition.h>
#include <cadcam/values/vxTPoint2d.h>

#include <optional>

/// Mills with flanks that are arcs of a large radius: barrels. All points lie in the half plane of the profile: x is
/// the distance from the axis, y the height above the tip. Angles are in degrees.
namespace cadcam
{

struct BarrelArc
{
    double radius;
    vxTPoint2d<double> centre; ///< x is negative when it lies beyond the axis
};

/// Half the chord that lies at this distance from the centre of a circle; nothing when it lies outside. Chords that
/// only rounding keeps from touching the circle have no length.
[[nodiscard]] ROVAN_API std::optional<double> GetHalfChord(double radius, double distance);

/// The arc that rounds the corner between the flat end at y = 0 and the barrel, touching both.
struct BarrelFillet
{
    vxTPoint2d<double> centre;
    vxTPoint2d<double> startOnTip;
    vxTPoint2d<double> endOnBarrel;
};

/// @throws vxcadcamException CantFilletBarrelAdvancedMill when there is no such arc
[[nodiscard]] ROVAN_API BarrelFillet ComputeBarrelFillet(const BarrelArc& barrel, double cornerRadius);

/// The same for a vxBarrelMill.
/// @throws vxcadcamException CantFilletBarrelMill when there is no such arc
[[nodiscard]] ROVAN_API BarrelFillet ComputeBarrelMillFillet(const BarrelArc& barrel, double cornerRadius);

struct BarrelDimensions
{
    double diameter; ///< where the barrel is widest
    double fluteLength;
    double upperDiameter;     ///< at the flute length
    double referenceDiameter; ///< at the height of the tip, were there no corner
    BarrelArc barrel;
};

/// @throws vxcadcamException ProfileWithinRadialDistance, ProfileWithinAxialDistance, ProfileWithinReferenceRadius,
/// ProfileWithinUpperRadius or ProfileWithinFlutes when the arc doesn't reach the heights or diameters given
[[nodiscard]] ROVAN_API BarrelDimensions ComputeBarrelDimensions(
    const BarrelDefinition<BarrelFluteHeight>& fluteHeight, const BarrelDefinition<BarrelAxialPosition>& axialPosition,
    const BarrelDefinition<BarrelRadialPosition>& radialPosition, double profileRadius);

/// A ball at the tip, a barrel that touches it, and an arc that leads from the barrel to the widest place.
struct BarrelTaper
{
    double diameter; ///< where the tool is widest
    double taperAngle;
    double cornerRadius; ///< of the ball
    double profileRadius;
    double upperFilletRadius;
};

/// Half the angle that the barrel would span between the ball and the widest place without the upper fillet.
/// @throws vxcadcamException BarrelMissesTaper when no barrel leads from the ball to the widest place at that taper
[[nodiscard]] ROVAN_API double SolveBarrelTaperAngle(const BarrelTaper& taper);

struct BarrelTaperGeometry
{
    BarrelArc barrel;
    vxTPoint2d<double> startOnBall; ///< where the ball ends and the barrel begins
    vxTPoint2d<double> endOnFillet; ///< where the barrel ends and the upper fillet begins
    vxTPoint2d<double> upperFilletCentre;
};

/// @throws vxcadcamException as SolveBarrelTaperAngle
[[nodiscard]] ROVAN_API BarrelTaperGeometry ComputeBarrelTaperGeometry(const BarrelTaper& taper);

} // namespace cadcam
