#include <rovan/verification/precision/thintools.h>

#include <cadcam/tools/queries/vxToolTypes.h>
#include <cadcam/tools/special/vxWireTool.h>

#include <algorithm>

namespace rovan
{
namespace
{

/// 0 for a tool that cuts nothing.
double GetThickness(const cadcam::vxTool& tool)
{
    if (cadcam::vxToolTypes::IsWireTool(tool))
        return static_cast<const cadcam::vxWireTool&>(tool).GetDiameter();
    const auto box = tool.GetBoundingBox(cadcam::ToolParts::CuttingPart);
    return box.IsInitialized() ? std::min({box.GetSizeX(), box.GetSizeY(), box.GetSizeZ()}) : 0;
}

} // namespace

ThinnestTools FindThinnestTools(const opCollection::vxRovanOperationListImpl& programme,
                                measures::vxMeasurable::Units units)
{
    ThinnestTools thinnest;
    for (const auto& operation : programme.GetOperations())
        for (const vxRovanToolData& data : operation->tools)
        {
            if (!data.tool || data.isAdditive || cadcam::vxToolTypes::IsTurningTool(*data.tool))
                continue;
            const auto tool = data.tool->Copy();
            tool->SetUnits(units);
            const auto thickness = static_cast<float>(GetThickness(*tool));
            float& least = cadcam::vxToolTypes::IsWireTool(*tool) ? thinnest.wire : thinnest.other;
            if (thickness > 0 && (least == 0 || thickness < least))
                least = thickness;
        }
    return thinnest;
}

float FitCellToTools(float cell, const ThinnestTools& tools)
{
    constexpr float CellsAcrossTool = 1.6F;
    constexpr float MostDivision = 4;
    float fitted = cell;
    if (tools.other > 0)
        fitted = std::min(cell, std::max(tools.other / CellsAcrossTool, cell / MostDivision));
    return tools.wire > 0 ? std::min(fitted, tools.wire / CellsAcrossTool) : fitted;
}

} // namespace rovan
