#pragma once

#include <rovan/settings/SharedSettings.h>

#include <string_view>

namespace rovan
{

/// The picture that stands beside the progress of a simulation, by its name in the library of texts.
[[nodiscard]] constexpr std::u16string_view GetProgressImage(SharedSettings::vxSimulationMetrics metrics) noexcept
{
    switch (metrics)
    {
    case SharedSettings::TimeBased:
        return u"IDB_TIMEBASE_PROGRESS_PNG";
    case SharedSettings::LengthBased:
        return u"IDB_LENGTHBASE_PROGRESS_PNG";
    case SharedSettings::MoveBased:
        break;
    }
    return u"IDB_NC_PROGRESS_PNG";
}

} // namespace rovan
