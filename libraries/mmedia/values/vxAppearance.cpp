/*
 * Checks the transparency before it is stored and compares whole appearances, with a tolerance for
 * the transparency and member by member for the rest.
 */
#include <mmedia/values/vxAppearance.h>

#include <misc/core/fraction.h>

#include <cmath>
#include <tuple>

namespace mmedia
{

void vxAppearance::SetTransparency(float transparency)
{
    // The check comes before the assignment, so a throw leaves the old value.
    m_transparency = misc::CheckFraction(transparency);
}

void vxAppearance::SetLineStipple(std::int32_t factor, std::int32_t pattern) noexcept
{
    m_lineStippleFactor = factor;
    m_lineStipplePattern = pattern;
}

bool operator==(const vxAppearance& left, const vxAppearance& right)
{
    // Ties references and copies nothing. A new member that changes the look must be added here,
    // or appearances that differ in it count as equal. Both textures bring their own tolerant
    // comparison.
    const auto rest = [](const vxAppearance& each)
    {
        return std::tie(each.m_color,
                        each.m_secondColor,
                        each.m_unlitColor,
                        each.m_pointSize,
                        each.m_lineWidth,
                        each.m_lineStippleFactor,
                        each.m_lineStipplePattern,
                        each.m_isTwoSidedLighting,
                        each.m_showsAxisTriad,
                        each.m_axisLetters,
                        each.m_texture,
                        each.m_reflection);
    };
    return std::abs(left.m_transparency - right.m_transparency) <= 1e-6f && rest(left) == rest(right);
}

} // namespace mmedia
