#include <misc/core/vxColor.h>

#include <misc/core/vxRangeException.h>

#include <cmath>

namespace misc
{
namespace
{

void Set(float& component, float value)
{
    if (!(value >= 0 && value <= 1))
        throw vxRangeException<float>(0, 1, value, 0);
    component = value;
}

bool IsNear(float left, float right) noexcept
{
    return std::abs(left - right) <= 1e-6f;
}

} // namespace

void vxColor::SetRed(float red)
{
    Set(m_red, red);
}

void vxColor::SetGreen(float green)
{
    Set(m_green, green);
}

void vxColor::SetBlue(float blue)
{
    Set(m_blue, blue);
}

bool vxColor::IsNear(const vxColor& left, const vxColor& right) noexcept
{
    return misc::IsNear(left.m_red, right.m_red) && misc::IsNear(left.m_green, right.m_green) &&
           misc::IsNear(left.m_blue, right.m_blue);
}

} // namespace misc
