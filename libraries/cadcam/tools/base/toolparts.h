#pragma once

#include <cstdint>

namespace cadcam
{

/// The parts of a tool, to be combined: ToolParts::Arbor | ToolParts::Holder. From the tip upwards they stand on each
/// other in this order.
struct ToolParts
{
    using Mask = std::int32_t;
    enum Part : Mask
    {
        CuttingPart = 1,
        NonCuttingPart = 2,
        Arbor = 4,
        Holder = 8,

        Shaft = CuttingPart | NonCuttingPart,
        All = Shaft | Arbor | Holder
    };
};

} // namespace cadcam
