#pragma once

#include <cstdint>

namespace rovan
{

/// Tells by what the simulation steps. Records of settings have these names, too.
struct SimulationMetrics
{
    enum vxSimulationMetrics : std::int32_t
    {
        MoveBased = 1,
        TimeBased,
        LengthBased
    };
};

} // namespace rovan
