#include <misc/core/units.h>

#include <misc/core/CodeTable.h>

namespace
{

using namespace misc::codes;

constexpr misc::CodeText Texts[] = {
    {UnknownUnits, u"Unknown Units"},
    {UndefinedScaleFactor, u"Undefined ScaleFactor"},
};
constexpr misc::CodeTable Table(Texts);

} // namespace

vxmeasuresException::vxmeasuresException(std::uint32_t errorCode, const misc::vxException* previous)
    : vxException(errorCode, Table.GetText(errorCode), previous)
{
}

void vxmeasuresException::Throw() const
{
    throw vxmeasuresException(*this);
}

void vxmeasuresException::CopyTo(misc::vxAutoPointer<misc::vxException>& copy) const
{
    copy = misc::MakeAutoPointer<vxmeasuresException>(*this);
}

namespace measures
{

double GetScaleFactor(vxUnitsFactory::Units from, vxUnitsFactory::Units to)
{
    if (from == to)
        return 1.0;
    if (from == vxUnitsFactory::Metric && to == vxUnitsFactory::Inch)
        return GetMetricToInchFactor();
    if (from == vxUnitsFactory::Inch && to == vxUnitsFactory::Metric)
        return GetInchToMetricFactor();
    throw vxmeasuresException(UndefinedScaleFactor);
}

double GetInchToMetricFactor() noexcept
{
    return 25.4;
}

double GetMetricToInchFactor() noexcept
{
    return 0.03937007874015748;
}

} // namespace measures
