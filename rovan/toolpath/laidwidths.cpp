/*
 * Looks up one tool by name in every operation of a programme and takes its diameter, in the units
 * asked for, as the width it lays down.
 */
#include <rovan/toolpath/laidwidths.h>

#include <cadcam/tools/revolved/vxRevolvedTool.h>
#include <cadcam/tools/special/vxWireTool.h>

#include <algorithm>

namespace tpgraphic
{

float GetDiameter(const vxRovanToolData& tool, measures::vxUnitsFactory::Units units)
{
    const auto* const revolved = dynamic_cast<const cadcam::vxRevolvedTool*>(tool.tool.Get());
    const auto* const wire = dynamic_cast<const cadcam::vxWireTool*>(tool.tool.Get());
    if (revolved == nullptr && wire == nullptr)
        return 0;
    const double diameter = revolved != nullptr ? revolved->GetDiameter() : wire->GetDiameter();
    return static_cast<float>(std::max(diameter, 0.0) * measures::GetScaleFactor(tool.tool->GetUnits(), units));
}

std::vector<float> GetLaidWidths(const opCollection::vxRovanOperationListImpl& programme,
                                 const misc::vxstring& toolName, measures::vxUnitsFactory::Units units)
{
    const auto unknown = static_cast<float>(measures::GetScaleFactor(measures::vxUnitsFactory::Metric, units)); // 1 mm
    std::vector<float> widths;
    for (const auto& operation : programme.GetOperations())
    {
        const auto tool = std::ranges::find(operation->tools, toolName, &vxRovanToolData::name);
        // Goes in before the checks, so that each operation keeps its entry, at the same index,
        // when the loop skips the rest.
        widths.push_back(0);
        if (tool == operation->tools.end() || !tool->isAdditive)
            continue;
        const float diameter = GetDiameter(*tool, units);
        // 0 would say that nothing is laid, so an additive tool of unknown diameter counts as 1 mm
        // wide.
        widths.back() = diameter > 0 ? diameter : unknown;
    }
    return widths;
}

} // namespace tpgraphic
