#include <cadcam/tools/revolved/defaultparts.h>

namespace cadcam::defaultparts
{

vxHolderDefinition MakeHolder()
{
    return {{{6, 0}, {23, 0}, {25, 2}, {25, 30}}, measures::vxUnitsFactory::Metric};
}

vxArborDefinition MakeArbor()
{
    return {{{5, 0}, {6, 10}}, measures::vxUnitsFactory::Metric};
}

} // namespace cadcam::defaultparts
