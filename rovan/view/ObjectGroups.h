#pragma once

#include <cstdint>

/// What can be shown and hidden together.
enum class ObjectGroupType : std::int32_t
{
    Geometries,
    Tools,
    Workpiece,
    Stock,
    InitialStock,
    Fixture,
    Toolpath,
    MachineHousing, ///< whose names contain "mh_"
    TailStock,
    WireEDMHead
};

enum class ObjectGroupVisualState : std::int32_t
{
    Hidden,
    Visible,
    Transparent,
    Opaque,
    TransparentOpaque ///< as the appearance of each object says
};
