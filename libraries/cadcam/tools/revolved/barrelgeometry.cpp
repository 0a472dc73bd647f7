/*
 * Computes the profile of barrel mills from circles that touch or cut each other.
 * ComputeBarrelDimensions turns the ways of describing an arc into its centre and the resulting
 * diameters, with GetHalfChord for each crossing. The fillet functions share ComputeFillet and
 * differ in their limits and error codes. For tapered barrels, ComputeBarrelTaperGeometry first
 * lets SolveBarrelTaperAngle search for the angle, then builds the arcs and has CheckLean confirm
 * the result. Nothing is kept between calls; shapes that can't exist end in an exception.
 */
#include <cadcam/tools/revolved/barrelgeometry.h>
#include <cadcam/errors/vxcadcamException.h>
#include <cadcam/tools/revolved/degrees.h>
#include <cadcam/values/tolerances.h>

#include <misc/numbers/angles.h>

#include <algorithm>
#include <cmath>

namespace cadcam
{

namespace
{

using Point = vxTPoint2d<double>;

struct FilletLimits
{
    double largestSine; ///< of the direction from the barrel's centre to where it meets the fillet
    std::uint32_t errorCode;
};

/// The centres of both arcs and the point where they touch are in line.
BarrelFillet ComputeFillet(const BarrelArc& barrel, double cornerRadius, const FilletLimits& limits)
{
    // The fillet touches the barrel from inside, so the centres are the difference of the radii
    // apart. For a barrel of radius 12 around (-2, 8) and a corner of 2, that is 10; the sine is
    // (2 - 8) / 10 = -0.6, the direction (0.8, -0.6), the fillet's centre (6, 2), and the arcs
    // meet at (7.6, 0.8).
    const double distance = barrel.radius - cornerRadius;
    if (!(distance > Rounding))
        throw vxcadcamException(limits.errorCode);
    const double sine = (cornerRadius - barrel.centre.y) / distance;
    constexpr double SmallestSine = -1 - 1e-9;
    // Written as a negation so that NaN is refused too. A sine slightly below -1 is accepted as
    // rounding, which is why the square root below is clamped at 0.
    if (!(sine >= SmallestSine && sine < limits.largestSine))
        throw vxcadcamException(limits.errorCode);

    const Point direction(std::sqrt(std::max(0.0, 1 - sine * sine)), sine);
    const Point centre(barrel.centre.x + distance * direction.x, cornerRadius);
    return {.centre = centre, .startOnTip = {centre.x, 0}, .endOnBarrel = barrel.centre + barrel.radius * direction};
}

/// @throws vxcadcamException with the given code for a chord outside the barrel's circle
double RequireHalfChord(double radius, double distance, std::uint32_t errorCode)
{
    const std::optional<double> half = GetHalfChord(radius, distance);
    if (!half)
        throw vxcadcamException(errorCode);
    return *half;
}

double Square(double value)
{
    return value * value;
}

/// How far a chord of the barrel that leads from the ball to the widest place, and spans twice the angle, leans more
/// than the taper.
double GetExcessOfLean(const BarrelTaper& taper, double angle)
{
    // The angle is half the span, so the chord is 2 * radius * sin(angle), and its width divided
    // by its length is the sine of its lean. The result is positive while the chord is too short
    // and thus leans too far.
    const double width = taper.diameter / 2 - taper.cornerRadius * degrees::Cos(angle + taper.taperAngle);
    const double chord = 2 * taper.profileRadius * degrees::Sin(angle);
    return width / chord - degrees::Sin(taper.taperAngle);
}

/// @throws vxcadcamException BarrelMissesTaper unless the chord of the barrel up to the widest place leans as the taper
/// does
void CheckLean(const BarrelTaper& taper, const BarrelTaperGeometry& geometry)
{
    const Point centre = geometry.barrel.centre;
    // Takes the lower of the barrel's two crossings with the widest diameter, as the tool widens
    // upwards below the barrel's centre.
    const double height =
        centre.y - std::sqrt(std::max(0.0, Square(taper.profileRadius) - Square(taper.diameter / 2 - centre.x)));
    // The arguments of atan2 are x first, because the taper is measured from the axis and not from
    // the horizontal.
    const Point chord = Point(taper.diameter / 2, height) - geometry.startOnBall;
    if (!(std::abs(std::atan2(chord.x, chord.y) / misc::RadiansPerDegree - taper.taperAngle) <= 1e-5))
        throw vxcadcamException(codes::BarrelMissesTaper);
}

} // namespace

std::optional<double> GetHalfChord(double radius, double distance)
{
    // Uses r² - d² = (r - d)(r + d), which loses fewer digits near the rim than subtracting
    // squares. A radius of 10 and a distance of 6 give sqrt(4 * 16) = 8.
    const double height = radius - std::abs(distance);
    if (!(height >= -Rounding))
        return std::nullopt;
    return height <= Rounding ? 0 : std::sqrt(height * (radius + std::abs(distance)));
}

BarrelFillet ComputeBarrelFillet(const BarrelArc& barrel, double cornerRadius)
{
    constexpr std::uint32_t ErrorCode = codes::CantFilletBarrelAdvancedMill;
    // A centre higher than the radius means that the whole circle lies above the tip, so it never
    // meets the plane of the flat end.
    if (cornerRadius < -Rounding || barrel.centre.y > barrel.radius + Rounding)
        throw vxcadcamException(ErrorCode);
    return ComputeFillet(barrel, cornerRadius, {.largestSine = 1 + 1e-9, .errorCode = ErrorCode});
}

BarrelFillet ComputeBarrelMillFillet(const BarrelArc& barrel, double cornerRadius)
{
    // Unlike the limit above, this one refuses a fillet that meets the barrel at its very top,
    // where the sine is 1.
    return ComputeFillet(barrel, cornerRadius, {.largestSine = 1 - Rounding, .errorCode = codes::CantFilletBarrelMill});
}

BarrelDimensions ComputeBarrelDimensions(const BarrelDefinition<BarrelFluteHeight>& fluteHeight,
                                         const BarrelDefinition<BarrelAxialPosition>& axialPosition,
                                         const BarrelDefinition<BarrelRadialPosition>& radialPosition,
                                         double profileRadius)
{
    BarrelDimensions found{};
    found.barrel.radius = profileRadius;
    // These names refer to the centre inside the result. The order of the three steps matters: the
    // axial position needs x, and the flute height needs both x and y. With a radius of 10, a
    // maximum diameter of 16 gives x = -2, and an axial distance of 6 then gives a reference
    // diameter of 2 * (8 - 2) = 12.
    auto& [x, y] = found.barrel.centre;

    if (radialPosition.GetType() == BarrelRadialPosition::RadialDistance)
    {
        x = radialPosition.GetValue();
        if (profileRadius + x <= Rounding)
            throw vxcadcamException(codes::ProfileWithinRadialDistance);
        found.diameter = 2 * (profileRadius + x);
    }
    else
    {
        found.diameter = radialPosition.GetValue();
        x = found.diameter / 2 - profileRadius;
        // Removes the residue of the subtraction, so that a centre on the axis is exactly 0.
        if (std::abs(x) <= Rounding)
            x = 0;
    }

    if (axialPosition.GetType() == BarrelAxialPosition::AxialDistance)
    {
        y = axialPosition.GetValue();
        found.referenceDiameter = 2 * (RequireHalfChord(profileRadius, y, codes::ProfileWithinAxialDistance) + x);
    }
    else
    {
        found.referenceDiameter = axialPosition.GetValue();
        // The positive root puts the centre at or above the tip, so the barrel widens from there.
        y = RequireHalfChord(profileRadius, found.referenceDiameter / 2 - x, codes::ProfileWithinReferenceRadius);
    }

    if (fluteHeight.GetType() == BarrelFluteHeight::UpperDiameter)
    {
        found.upperDiameter = fluteHeight.GetValue();
        // Adding the half chord picks the upper crossing, so the flutes end at or above the
        // barrel's centre.
        found.fluteLength =
            RequireHalfChord(profileRadius, found.upperDiameter / 2 - x, codes::ProfileWithinUpperRadius) + y;
    }
    else
    {
        found.fluteLength = fluteHeight.GetValue();
        found.upperDiameter =
            2 * (RequireHalfChord(profileRadius, found.fluteLength - y, codes::ProfileWithinFlutes) + x);
    }
    return found;
}

double SolveBarrelTaperAngle(const BarrelTaper& taper)
{
    // Looks in whole degrees for the first angle at which the chord no longer leans too far. The
    // sum of angle and taper stays within 89 degrees.
    double upper = 1;
    while (upper <= 89 - taper.taperAngle && !(GetExcessOfLean(taper, upper) <= Rounding))
        ++upper;
    if (!(upper <= 89 - taper.taperAngle))
        throw vxcadcamException(codes::BarrelMissesTaper);

    // Starts just above 0, where the chord would have no length to divide by. Halving then moves
    // the lower end while the lean is too large and the upper end otherwise.
    double lower = Rounding;
    constexpr int MostSteps = 1000;
    for (int step = 0; step < MostSteps; ++step)
    {
        const double middle = (lower + upper) / 2;
        const double excess = GetExcessOfLean(taper, middle);
        if (std::abs(excess) <= Rounding)
            return middle;
        (excess > 0 ? lower : upper) = middle;
    }
    throw vxcadcamException(codes::BarrelMissesTaper);
}

BarrelTaperGeometry ComputeBarrelTaperGeometry(const BarrelTaper& taper)
{
    // The normal of the chord points taperAngle below the horizontal, and the barrel begins half
    // its span further down, hence the sum.
    const double angle = SolveBarrelTaperAngle(taper) + taper.taperAngle;
    const Point direction(degrees::Cos(angle), -degrees::Sin(angle)); // from both centres to where ball and barrel meet
    const double radius = taper.profileRadius;
    const Point ball(0, taper.cornerRadius);
    const Point centre = ball - (radius - taper.cornerRadius) * direction;

    BarrelTaperGeometry found{};
    found.barrel = {radius, centre};
    found.startOnBall = ball + taper.cornerRadius * direction;
    CheckLean(taper, found);

    // The upper fillet touches the widest diameter from inside, which fixes x. Its centre is also
    // the difference of the radii away from the barrel's centre, which fixes the height.
    const double filletX = taper.diameter / 2 - taper.upperFilletRadius;
    const double toFillet = radius - taper.upperFilletRadius;
    const double drop = std::sqrt(std::max(0.0, Square(toFillet) - Square(filletX - centre.x)));
    found.upperFilletCentre = {filletX, centre.y - drop};
    // Lengthens the line between the centres to the barrel's full radius, where both arcs touch.
    found.endOnFillet = centre + (radius / toFillet) * (found.upperFilletCentre - centre);
    return found;
}

} // namespace cadcam
