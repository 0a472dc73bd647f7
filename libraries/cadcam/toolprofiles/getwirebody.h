#pragma once

#include <cadcam/tools/revolved/vxTypedRevolvedTool.h>
#include <cadcam/tools/special/vxWireTool.h>

namespace cadcam
{

/// A wire has the shape of a mill that has nothing but flutes.
[[nodiscard]] inline MillBody GetWireBody(const vxWireTool& wire)
{
    return {.diameter = wire.GetDiameter(),
            .fluteLength = wire.GetLength(),
            .shoulderLength = wire.GetLength(),
            .holder = vxHolderDefinition(wire.GetUnits()),
            .arbor = vxArborDefinition(wire.GetUnits()),
            .units = wire.GetUnits()};
}

} // namespace cadcam
