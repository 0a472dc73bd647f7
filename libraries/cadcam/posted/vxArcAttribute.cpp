/*
 * Compares two arc attributes number by number within 1e-6, so tiny rounding differences don't
 * count.
 */
#include <cadcam/posted/vxArcAttribute.h>

#include <cmath>

namespace
{

bool IsNear(float left, float right)
{
    // False when either side is NaN, so an attribute with one in a compared number doesn't equal
    // even itself.
    return std::abs(left - right) <= 1e-6F;
}

bool IsNear(const vxArcAttribute::Point& left, const vxArcAttribute::Point& right)
{
    return IsNear(left.x, right.x) && IsNear(left.y, right.y) && IsNear(left.z, right.z);
}

} // namespace

bool vxArcAttribute::operator==(const vxArcAttribute& other) const noexcept
{
    return IsNear(m_center, other.m_center) && IsNear(m_axis, other.m_axis) && m_isSubMove == other.m_isSubMove &&
           IsNear(m_hostValue, other.m_hostValue) && IsNear(m_totalTime, other.m_totalTime);
}
