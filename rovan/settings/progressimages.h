#pragma once

#include <rovan/settings/SimulationMetrics.h>

#include <string_view>

namespace rovan
{

/// The picture that stands beside the progress of a simulation, by its name in the library of texts.
[[nodiscard]] constexpr std::u16string_view GetProgressImage(SimulationMetrics::vxSimulationMetrics metrics) noexcept
{
    switch (metrics)
    {
    case SimulationMetrics::TimeBased:
        return u"IDB_TIMEBASE_PROGRESS_PNG";
    case SimulationMetrics::LengthBased:
        return u"IDB_LENGTHBASE_PROGRESS_PNG";
    case SimulationMetrics::MoveBased:
        break;
    }
    return u"IDB_NC_PROGRESS_PNG";
}

} // namespace rovan
