/*
 * Checks colour components before storing them and compares colours with a tolerance, so equality
 * is not transitive: 0 equals 0.8e-6 and that equals 1.6e-6, but the ends differ.
 */
#include <misc/core/vxColor.h>

#include <misc/core/fraction.h>

#include <cmath>

namespace misc
{
namespace
{

bool IsNear(float left, float right) noexcept
{
    return std::abs(left - right) <= 1e-6f;
}

} // namespace

void vxColor::SetRed(float red)
{
    m_red = CheckFraction(red);
}

void vxColor::SetGreen(float green)
{
    m_green = CheckFraction(green);
}

void vxColor::SetBlue(float blue)
{
    m_blue = CheckFraction(blue);
}

bool vxColor::IsNear(const vxColor& left, const vxColor& right) noexcept
{
    // The member hides the free function of the same name, hence misc::.
    return misc::IsNear(left.m_red, right.m_red) && misc::IsNear(left.m_green, right.m_green) &&
           misc::IsNear(left.m_blue, right.m_blue);
}

} // namespace misc
