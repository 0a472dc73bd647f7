#include <cadcam/errors/raiseas.h>
#include <cadcam/tools/revolved/defaultparts.h>
#include <cadcam/tools/revolved/millchecks.h>
#include <cadcam/tools/revolved/vxEndMill.h>

namespace cadcam
{

vxEndMill::vxEndMill()
    : vxEndMill({.diameter = 10,
                 .fluteLength = 20,
                 .shoulderLength = 40,
                 .holder = defaultparts::MakeHolder(),
                 .arbor = defaultparts::MakeArbor(),
                 .units = measures::vxUnitsFactory::Metric})
{
}

vxEndMill::vxEndMill(const MillBody& body) : ToolOf(body)
{
    RaiseAs(2158, [&] { millchecks::CheckDiameter(body.diameter); });
}

} // namespace cadcam
