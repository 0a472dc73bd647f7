#pragma once

#include <rovan/toolpath/settings/vxToolpathGraphicIniParams.h>

#include <compare>
#include <cstddef>

namespace tpgraphic
{

/// A point of a toolpath: its operation, and its place in that.
struct ToolpathPlace
{
    std::size_t operation = 0;
    std::size_t point = 0;

    friend auto operator<=>(const ToolpathPlace&, const ToolpathPlace&) = default;
};

/// What a picture of a toolpath depends on beside the toolpath itself. Whoever draws gives it along each time.
struct DrawnSituation
{
    const vxToolpathGraphicIniParams& settings;
    ToolpathPlace current;         ///< where the simulation stands
    float layerThickness = 1;      ///< of layers, unless the user has set his own: the diameter of the first tool
    bool isHighlighted = false;    ///< all in green
    bool hasStocks = false;        ///< then no volumes are swept: the stocks show what tools do
    bool showsOwnGraphics = false; ///< in the draw mode None: what hosts have drawn
};

} // namespace tpgraphic
