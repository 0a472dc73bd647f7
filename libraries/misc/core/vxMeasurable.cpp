#include <misc/core/vxMeasurable.h>

namespace measures
{
namespace
{

vxUnitsFactory::Units Checked(vxUnitsFactory::Units units)
{
    if (units != vxUnitsFactory::Metric && units != vxUnitsFactory::Inch)
        throw vxmeasuresException(2141);
    return units;
}

} // namespace

vxMeasurable::vxMeasurable(Units units) : m_units(Checked(units)) {}

vxMeasurable::~vxMeasurable() = default;

void vxMeasurable::SetUnits(Units units, bool keepNumbers)
{
    if (units == m_units)
        return;
    Scale(Checked(units), keepNumbers ? 1.0 : GetScaleFactor(m_units, units));
    m_units = units;
}

} // namespace measures
