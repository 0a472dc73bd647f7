#pragma once

#include <rovan/machine/model/mkdPolygonalGeometry.h>
#include <rovan/machine/model/vxRovanMachDef.h>

#include <vector>

/// Where stocks and tools are mounted on a machine. Its tree only says what carries what, so this is concluded from
/// that and from names.
namespace rovan
{

struct StockPlace
{
    misc::vxAutoPointer<mkdPolygonalGeometry> stock;
    misc::vxAutoPointer<mkdPolygonalGeometry> workpiece; ///< that is cut from it; null when there is none
    misc::vxstring station;
    std::vector<misc::vxAutoPointer<mkdPolygonalGeometry>> fixtures; ///< that hold it, such as a vice
};

/// Each stock once. Of the workpieces on the same axis it gets the one with which it has most carriers in common,
/// unless another stock has more. So do fixtures, but one may hold several stocks.
[[nodiscard]] std::vector<StockPlace> FindStockPlaces(const vxRovanMachDef& machine);

struct ToolPlace
{
    misc::vxstring holder;
    misc::vxstring station; ///< such as "Turret_index_12" for what stands on "Turret12"
    /// What stands between the station and the tool, such as a block on a turret; may be empty.
    std::vector<misc::vxAutoPointer<mkdPolygonalGeometry>> adapters;
};

/// Each holder of tools once.
[[nodiscard]] std::vector<ToolPlace> FindToolPlaces(const vxRovanMachDef& machine);

} // namespace rovan
