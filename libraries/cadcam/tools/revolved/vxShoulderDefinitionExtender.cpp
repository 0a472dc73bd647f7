#include <cadcam/errors/vxcadcamException.h>
#include <cadcam/tools/revolved/vxShoulderDefinitionExtender.h>

namespace cadcam
{

vxShoulderDefinitionExtender::vxShoulderDefinitionExtender(double diameter, double baseLength, Units units)
    : vxMeasurable(units), m_diameter(diameter), m_baseLength(baseLength)
{
    if (diameter <= 1e-12)
        throw vxcadcamException(2185);
    if (baseLength <= 1e-12)
        throw vxcadcamException(2186);
}

void vxShoulderDefinitionExtender::Scale(Units /*newUnits*/, const double& factor)
{
    m_diameter *= factor;
    m_baseLength *= factor;
}

} // namespace cadcam
