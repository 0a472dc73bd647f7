#include <cadcam/tools/revolved/vxShoulderDefinitionExtender.h>
#include <cadcam/errors/vxcadcamException.h>
#include <cadcam/values/tolerances.h>

#include <cmath>

namespace cadcam
{

vxShoulderDefinitionExtender::vxShoulderDefinitionExtender(double diameter, double baseLength, Units units)
    : vxMeasurable(units), m_diameter(diameter), m_baseLength(baseLength)
{
    if (!std::isfinite(diameter) || diameter <= Rounding)
        throw vxcadcamException(codes::InvalidShoulderDiameter);
    if (!std::isfinite(baseLength) || baseLength <= Rounding)
        throw vxcadcamException(codes::InvalidShoulderBase);
}

void vxShoulderDefinitionExtender::Scale(Units /*newUnits*/, const double& factor)
{
    m_diameter *= factor;
    m_baseLength *= factor;
}

} // namespace cadcam
