#include <rovan/machine/model/mkdRotationalAxis.h>

#include <cadcam/values/matrices.h>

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

mkdAxis::Matrix mkdRotationalAxis::ComputeMotionMatrix(float degrees) const noexcept
{
    constexpr double RadiansPerDegree = 0.017453292519943295;
    const auto [sine, cosine] = misc::FastSinCos(degrees * RadiansPerDegree);
    Matrix motion =
        cadcam::RotationMatrixAroundAxis<float>(GetDirection(), {static_cast<float>(sine), static_cast<float>(cosine)});
    Point turnedCentre = m_centre;
    turnedCentre.Transform(motion, true);
    motion.SetTranslation(m_centre - turnedCentre);
    return motion;
}

void mkdRotationalAxis::Scale(Units, const double& factor)
{
    SetRotationCenter(static_cast<float>(factor) * m_centre);
}

} // namespace rovan
