#pragma once

#include <rovan/toolpath/settings/vxToolpathGraphicIniParams.h>

#include <compare>
#include <cstddef>
#include <optional>
#include <span>

namespace tpgraphic
{

/// A point of a toolpath: its operation, and its place in that.
struct ToolpathPlace
{
    std::size_t operation = 0;
    std::size_t point = 0;

    friend auto operator<=>(const ToolpathPlace&, const ToolpathPlace&) = default;
};

/// Points of a toolpath that follow on each other, as far as the end, which doesn't belong to them.
struct ToolpathRange
{
    ToolpathPlace begin;
    ToolpathPlace end;

    friend bool operator==(const ToolpathRange&, const ToolpathRange&) = default;
};

/// What a picture of a toolpath depends on beside the toolpath itself. Whoever draws gives it along each time.
struct DrawnSituation
{
    const vxToolpathGraphicIniParams& settings;
    ToolpathPlace current = {};    ///< where the simulation stands
    float layerThickness = 1;      ///< of layers, unless the user has set his own: the diameter of the first tool
    bool isHighlighted = false;    ///< all in green
    bool hasStocks = false;        ///< then no volumes are swept: the stocks show what tools do
    bool showsOwnGraphics = false; ///< in the draw mode None: what hosts have drawn
    /// What belongs to the current operation. Empty where the toolpath has a keeper for each operation.
    std::optional<ToolpathRange> currentOperation = {};
    /// How many points each operation has, whichever tool works there. Empty where the toolpath has all of them.
    std::span<const std::size_t> pointCounts = {};
};

} // namespace tpgraphic
