/*
 * Limits the intensity to a fraction and compares textures by placement, intensity and file, with
 * small tolerances for the numbers.
 */
#include <mmedia/values/vxAppearanceTexture.h>

#include <misc/core/fraction.h>

#include <cmath>

namespace mmedia
{
namespace
{

bool IsNear(float left, float right, float tolerance) noexcept
{
    return std::abs(left - right) <= tolerance;
}

// Numbers are compared as they stand, so rotations of 0 and 360 degrees differ although the
// picture lies the same.
bool IsNear(const vxAppearanceTexture::Placement& left, const vxAppearanceTexture::Placement& right) noexcept
{
    constexpr float Tolerance = 1e-6f;
    return IsNear(left.scaleU, right.scaleU, Tolerance) && IsNear(left.scaleV, right.scaleV, Tolerance) &&
           IsNear(left.translationU, right.translationU, Tolerance) &&
           IsNear(left.translationV, right.translationV, Tolerance) && IsNear(left.rotation, right.rotation, Tolerance);
}

} // namespace

void vxAppearanceTexture::SetIntensity(float intensity)
{
    m_intensity = misc::CheckFraction(intensity);
}

bool operator==(const vxAppearanceTexture& left, const vxAppearanceTexture& right)
{
    // The intensity has the wider tolerance: 0.5 and 0.500005 are equal here, but would differ as
    // a scale.
    return IsNear(left.m_placement, right.m_placement) && IsNear(left.m_intensity, right.m_intensity, 1e-5f) &&
           left.m_bitmapFileName == right.m_bitmapFileName;
}

} // namespace mmedia
