#pragma once

#include <misc/core/vxstring.h>

#include <platform/export.h>

#include <cstdint>

namespace vxJobSetup
{

/// A place of the machine on which something is mounted.
struct ROVAN_API MountStation
{
    MountStation(misc::vxstring stationName, misc::vxstring stationTitle)
        : name(std::move(stationName)), title(std::move(stationTitle))
    {
    }
    virtual ~MountStation() = default;

    misc::vxstring name;
    misc::vxstring title; ///< tells the kind, too
    /// The number of the one before which it is mounted; 0 for what is there from the start.
    std::uint32_t operation = 0;
};

struct ROVAN_API ToolMountStation final : MountStation
{
    using MountStation::MountStation;
};

struct ROVAN_API StockMountStation final : MountStation
{
    using MountStation::MountStation;
};

} // namespace vxJobSetup
