/*
 * Turns an angle into a rotation about a line that need not pass through the origin. GetFactors
 * supplies sine and cosine in the order in which MakeMotionMatrix reads them.
 */
#include <rovan/machine/model/mkdRotationalAxis.h>

#include <cadcam/values/matrices.h>

#include <misc/numbers/angles.h>

namespace rovan
{

mkdRotationalAxis::mkdRotationalAxis(misc::vxstring name, const Point& direction, const Point& centre, Units units)
    : mkdKind(std::move(name), direction, units), m_centre(centre)
{
}

void mkdRotationalAxis::SetRotationCenter(const Point& centre) noexcept
{
    m_centre = centre;
    ForgetMotion();
}

mkdAxis::Factors mkdRotationalAxis::GetFactors(float degrees) const noexcept
{
    const auto [sine, cosine] = misc::FastSinCos(degrees * misc::RadiansPerDegree);
    return {sine, cosine};
}

mkdAxis::Matrix mkdRotationalAxis::MakeMotionMatrix(const Factors& factors) const noexcept
{
    Matrix motion = cadcam::RotationMatrixAroundAxis<float>(
        GetDirection(), {.sine = static_cast<float>(factors[0]), .cosine = static_cast<float>(factors[1])});
    const auto [x, y, z] = m_centre;
    // The shift is the centre minus the turned centre, so the centre itself stays put. A quarter
    // turn about z with the centre (1, 0, 0) takes it to (0, 1, 0), which gives the shift (1, -1,
    // 0).
    motion[3] = x - (motion[0] * x + motion[1] * y + motion[2] * z);
    motion[7] = y - (motion[4] * x + motion[5] * y + motion[6] * z);
    motion[11] = z - (motion[8] * x + motion[9] * y + motion[10] * z);
    return motion;
}

void mkdRotationalAxis::Scale(Units, const double& factor)
{
    // Going through the setter also calls ForgetMotion.
    SetRotationCenter(static_cast<float>(factor) * m_centre);
}

} // namespace rovan
