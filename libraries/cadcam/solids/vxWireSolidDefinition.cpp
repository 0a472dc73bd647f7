/*
 * Gives the box around a wire and converts its sizes to other units.
 */
#include <cadcam/solids/vxWireSolidDefinition.h>

#include <limits>

namespace cadcam
{

vx3dBoundingBox<double> vxWireSolidDefinition::GetBoundingBox() const
{
    constexpr double Infinity = std::numeric_limits<double>::infinity();
    const double radius = m_diameter * 0.5;
    // An infinite wire ignores m_length: with diameter 2 the box reaches from -1 to 1 across,
    // without end along z.
    const double bottom = m_isInfinite ? -Infinity : 0;
    const double top = m_isInfinite ? Infinity : m_length;
    return GetSegmentBoundingBox<vxTPoint3d<double>>({-radius, -radius, bottom}, {radius, radius, top});
}

void vxWireSolidDefinition::Scale(Units /*newUnits*/, const double& factor)
{
    m_diameter *= factor;
    m_length *= factor;
}

} // namespace cadcam
