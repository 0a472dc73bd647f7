/*
 * Holds lengths that default by unit system, with 2.5 for metric and 0.1 otherwise, and multiplies
 * them all by one factor in Scale.
 */
#include <post/vxQDLParam.h>

#include <post/vxPostException.h>

namespace post
{

vxQDLParam::vxQDLParam(Units units)
    : vxMeasurable(units),
      interpolationDist(units == measures::vxUnitsFactory::Metric ? 2.5 : 0.1),
      interpolationRapidRateDist(interpolationDist),
      retractDistForLargeAngleChange(units == measures::vxUnitsFactory::Metric ? 100 : 4)
{
}

void vxQDLParam::SetPoleAngleTolDegree(double angle)
{
    // Negated, so that an angle that is no number fails the test too.
    if (!(angle >= 0.001 && angle <= 10))
        throw vxPostException(codes::PoleAngleToleranceOutOfLimits);
    m_poleAngleTolerance = angle;
}

void vxQDLParam::Scale(Units, const double& factor)
{
    interpolationDist *= factor;
    interpolationRapidRateDist *= factor;
    retractDistForLargeAngleChange *= factor;
}

} // namespace post
