#include <rovan/toolpath/laidwidths.h>

#include <cadcam/tools/revolved/vxRevolvedTool.h>

#include <algorithm>

namespace tpgraphic
{

std::vector<float> GetLaidWidths(const opCollection::vxRovanOperationListImpl& programme,
                                 const misc::vxstring& toolName, measures::vxUnitsFactory::Units units)
{
    constexpr double unknown = 1; // mm
    std::vector<float> widths;
    for (const auto& operation : programme.GetOperations())
    {
        const auto tool = std::ranges::find(operation->tools, toolName, &vxRovanToolData::name);
        widths.push_back(0);
        if (tool == operation->tools.end() || !tool->isAdditive)
            continue;
        const auto* const revolved = dynamic_cast<const cadcam::vxRevolvedTool*>(tool->tool.Get());
        const bool isKnown = revolved != nullptr && revolved->GetDiameter() > 0;
        const double width = isKnown ? revolved->GetDiameter() : unknown;
        const auto unitsOfWidth = isKnown ? revolved->GetUnits() : measures::vxUnitsFactory::Metric;
        widths.back() = static_cast<float>(width * measures::GetScaleFactor(unitsOfWidth, units));
    }
    return widths;
}

} // namespace tpgraphic
