/*
 * Keeps an object's unit system valid and changes it only after the object's numbers have been
 * scaled.
 */
#include <misc/core/vxMeasurable.h>

namespace measures
{
namespace
{

void Check(vxUnitsFactory::Units units)
{
    if (units != vxUnitsFactory::Metric && units != vxUnitsFactory::Inch)
        throw vxmeasuresException(misc::codes::UnknownUnits);
}

} // namespace

vxMeasurable::vxMeasurable(Units units) : m_units(units)
{
    Check(units);
}

vxMeasurable::~vxMeasurable() = default;

void vxMeasurable::SetUnits(Units units, bool keepNumbers)
{
    // Comes before the check because m_units has already passed it.
    if (units == m_units)
        return;
    Check(units);
    Scale(units, keepNumbers ? 1.0 : GetScaleFactor(m_units, units));
    m_units = units;
}

} // namespace measures
