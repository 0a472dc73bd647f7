/*
 * Builds the metric holders and bodies that tools start with. MakeMill fills a body from a few
 * sizes and takes its holder from MakeHolder, while MakeSmallMill uses fixed values.
 */
#include <cadcam/tools/revolved/defaultparts.h>

namespace cadcam::defaultparts
{

using measures::vxUnitsFactory;

vxHolderDefinition MakeHolder(double innerRadius)
{
    return {{{innerRadius, 0}, {23, 0}, {25, 2}, {25, 30}}, vxUnitsFactory::Metric};
}

MillBody MakeMill(const MillSizes& sizes)
{
    // The holder's inner radius should match the end of the arbor, as the defaults do: both are 6.
    return {.diameter = sizes.diameter,
            .fluteLength = sizes.fluteLength,
            .shoulderLength = sizes.shoulderLength,
            .holder = MakeHolder(sizes.holderRadius),
            .arbor = vxArborDefinition(sizes.arbor, vxUnitsFactory::Metric),
            .units = vxUnitsFactory::Metric};
}

MillBody MakeSmallMill()
{
    return {.diameter = 1,
            .fluteLength = 1,
            .shoulderLength = 1.5,
            .holder = vxHolderDefinition(vxUnitsFactory::Metric),
            .arbor = vxArborDefinition(1, 0.5, vxUnitsFactory::Metric),
            .units = vxUnitsFactory::Metric};
}

} // namespace cadcam::defaultparts
