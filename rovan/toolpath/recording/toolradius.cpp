/*
 * Finds the distance from tip to centre by the kind of tool, then converts it from the units of
 * the tool to those of its holder. A kind without such a centre gives 0, and one that isn't listed
 * gives nothing.
 */
#include <rovan/toolpath/recording/toolradius.h>

#include <cadcam/tools/queries/visittool.h>

namespace tpgraphic
{
namespace
{

using cadcam::ToolParts;

// The result is still in the units of the tool.
std::optional<double> FindRadius(const cadcam::vxTool& tool)
{
    using Radius = std::optional<double>;
    return cadcam::VisitTool(
        tool,
        [](const cadcam::vxSlotMill& mill) -> Radius { return mill.GetPartsLength(ToolParts::CuttingPart) / 2; },
        [](const cadcam::vxChamferMill& mill) -> Radius { return mill.GetPartsLength(ToolParts::CuttingPart) / 2; },
        [](const cadcam::vxDoveMill& mill) -> Radius
        {
            // Half the diameter, unless that exceeds the cutting length: a diameter of 20 gives 4
            // for a length of 8, but 10 for a length of 12.
            const double radius = mill.GetDiameter() / 2;
            const double length = mill.GetPartsLength(ToolParts::CuttingPart);
            return radius > length ? length / 2 : radius;
        },
        [](const cadcam::vxRevolvedTool& mill) -> Radius { return mill.GetDiameter() / 2; },
        [](const cadcam::vxChainSawTool& saw) -> Radius { return saw.GetCornerRadius() / 2; },
        [](const cadcam::vxOpticDiamondTool& diamond) -> Radius { return diamond.GetShape().radius; },
        [](const cadcam::vxSpeedShapeTool&) -> Radius { return 0; },
        [](const cadcam::vxGenericTool&) -> Radius { return 0; },
        [](const cadcam::vxWireTool&) -> Radius { return 0; },
        [](const cadcam::vxGenericExtrudedTool&) -> Radius { return 0; },
        [](const cadcam::vxTool&) -> Radius { return {}; });
}

} // namespace

// The holder must have a tool. A radius of 0.5 inches becomes 12.7 on a metric machine.
std::optional<float> FindToolRadius(const rovan::mkdHeldTool& holder)
{
    const cadcam::vxTool& tool = *holder.GetTool();
    const std::optional<double> radius = FindRadius(tool);
    if (!radius || tool.GetUnits() == holder.GetUnits())
        return radius;
    return static_cast<float>(*radius * measures::GetScaleFactor(tool.GetUnits(), holder.GetUnits()));
}

} // namespace tpgraphic
