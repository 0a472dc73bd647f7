/*
 * Guards the settings of a light and decides whether two lights shine alike. Direction and cut-off
 * can be read or set only while spot mode is on, so SetSpotOn has to come first; the exponent is
 * free of that rule. Switching the mode off hides both values but doesn't reset them.
 */
#include <mmedia/values/vxOpenGLLight.h>

#include <cadcam/values/tolerances.h>

#include <misc/core/vxRangeException.h>

namespace mmedia
{
namespace
{

float CheckRange(float maximum, float value)
{
    // The negated test also refuses NaN, for which both comparisons are false.
    if (!(value >= 0 && value <= maximum))
        throw misc::vxRangeException<float>(0, maximum, value, 0);
    return value;
}

bool IsNear(float left, float right) noexcept
{
    return std::abs(left - right) <= cadcam::RoundingOf<float>;
}

bool IsNear(const vxOpenGLLight::Attenuation& left, const vxOpenGLLight::Attenuation& right) noexcept
{
    return IsNear(left.constant, right.constant) && IsNear(left.linear, right.linear) &&
           IsNear(left.quadratic, right.quadratic);
}

bool IsNear(const vxOpenGLLight::Position& left, const vxOpenGLLight::Position& right) noexcept
{
    // Only w gets a tolerance; the coordinates must match exactly.
    return left.x == right.x && left.y == right.y && left.z == right.z && IsNear(left.w, right.w);
}

} // namespace

void vxOpenGLLight::SetSpotExponent(float exponent)
{
    m_spotExponent = CheckRange(128, exponent);
}

const vxOpenGLLight::Point& vxOpenGLLight::GetSpotDirection() const
{
    CheckSpotOn();
    return m_spotDirection;
}

void vxOpenGLLight::SetSpotDirection(const Point& direction)
{
    CheckSpotOn();
    m_spotDirection = direction;
}

float vxOpenGLLight::GetSpotCutoff() const
{
    CheckSpotOn();
    return m_spotCutoff;
}

void vxOpenGLLight::SetSpotCutoff(float angle)
{
    CheckSpotOn();
    // The mode is checked before the range: an angle of 120 without spot mode reports the mode,
    // not the range.
    m_spotCutoff = CheckRange(90, angle);
}

void vxOpenGLLight::CheckSpotOn() const
{
    if (!m_isSpotOn)
        throw misc::vxException(0, u"Spot mode is not turned on by SetSpotOn");
}

bool operator==(const vxOpenGLLight& left, const vxOpenGLLight& right) noexcept
{
    // Without spot mode the hidden cone doesn't count. Asking the left light is enough, because
    // the modes themselves are compared below.
    const bool isSameCone = !left.m_isSpotOn || (left.m_spotDirection == right.m_spotDirection &&
                                                 IsNear(left.m_spotCutoff, right.m_spotCutoff));
    return left.ambient == right.ambient && left.diffuse == right.diffuse && left.specular == right.specular &&
           IsNear(left.position, right.position) && left.m_isSpotOn == right.m_isSpotOn && isSameCone &&
           IsNear(left.m_spotExponent, right.m_spotExponent) && IsNear(left.attenuation, right.attenuation);
}

} // namespace mmedia
