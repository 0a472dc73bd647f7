/*
 * Builds a mill from a ball and an arc that touches it, and computes the height at which the arc
 * is widest. The base class needs that height for its flutes, so GetWidestHeight checks the sizes
 * and runs before any member is set, and once more to fill m_axialDistance.
 */
#include <cadcam/tools/revolved/vxBarrelTangentMill.h>
#include <cadcam/errors/vxcadcamException.h>
#include <cadcam/tools/revolved/defaultparts.h>
#include <cadcam/tools/revolved/flutelengths.h>
#include <cadcam/values/tolerances.h>

#include <algorithm>
#include <cmath>

namespace cadcam
{

namespace
{

/// The height of the arc's centre, where the tool is widest.
/// @throws vxcadcamException BarrelProfileTooSmall when the arc is no wider than the tool, BarrelCornerTooLarge when
/// the ball is too large for it
double GetWidestHeight(double diameter, const vxBarrelTangentMill::Values& values)
{
    const double distance = values.profileRadius - diameter / 2;
    // Written as a negation so that NaN is refused too.
    if (!(distance > Rounding))
        throw vxcadcamException(codes::BarrelProfileTooSmall);
    const double besideBall = diameter / 2 - values.cornerRadius;
    if (!(besideBall >= -Rounding))
        throw vxcadcamException(codes::BarrelCornerTooLarge);
    // Ball and arc touch when their centres are R - r apart, so the height between them is sqrt((R
    // - r)² - distance²), factored here. By default sqrt(9.9 * 13.9) + 0.1 is about 11.83. The
    // clamp keeps a besideBall just below 0, which the tolerance admits, out of the root.
    return std::sqrt(std::max(0.0, besideBall) * (distance + values.profileRadius - values.cornerRadius)) +
           values.cornerRadius;
}

} // namespace

vxBarrelTangentMill::vxBarrelTangentMill()
    : vxBarrelTangentMill(
          defaultparts::MakeMill(
              {.diameter = 20, .fluteLength = 0, .shoulderLength = 30, .arbor = {{5, 0}, {5, 20}, {6, 30}}}),
          {.cornerRadius = 0.1, .profileRadius = 12})
{
}

vxBarrelTangentMill::vxBarrelTangentMill(const MillBody& body, const Values& values)
    : ToolOf(WithFlutesUpTo(GetWidestHeight(body.diameter, values), body)),
      m_profileRadius(values.profileRadius),
      m_cornerRadius(values.cornerRadius),
      m_axialDistance(GetWidestHeight(body.diameter, values))
{
    // A negative radius passes GetWidestHeight, so it is caught here.
    if (m_cornerRadius <= DimensionSlack)
        throw vxcadcamException(codes::BarrelCornerNotPositive);
    if (GetReferenceDiameter() <= Rounding)
        throw vxcadcamException(codes::NegativeReferenceDiameter);
}

double vxBarrelTangentMill::GetReferenceDiameter() const
{
    const double square = m_profileRadius * m_profileRadius - m_axialDistance * m_axialDistance;
    return 2 * (std::sqrt(std::max(0.0, square)) + GetRadialDistance());
}

} // namespace cadcam
