#pragma once

#include <misc/core/vxstring.h>

#include <platform/export.h>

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
