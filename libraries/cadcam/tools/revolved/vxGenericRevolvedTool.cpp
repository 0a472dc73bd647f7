#include <cadcam/tools/revolved/vxGenericRevolvedTool.h>
#include <cadcam/tools/base/PartBoxStack.h>

namespace cadcam
{

vxGenericRevolvedTool::vxGenericRevolvedTool()
    : vxGenericRevolvedTool(vxHolderDefinition(measures::vxUnitsFactory::Metric),
                            vxArborDefinition(1, 0.5, measures::vxUnitsFactory::Metric), {},
                            measures::vxUnitsFactory::Metric)
{
}

vxGenericRevolvedTool::vxGenericRevolvedTool(const vxHolderDefinition& holder, const vxArborDefinition& arbor,
                                             vxToolShaft shaft, Units units)
    : ToolOf(holder, arbor, units), m_shaft(std::move(shaft))
{
    m_shaft.SetUnits(units, false);
}

vx3dBoundingBox<double> vxGenericRevolvedTool::GetBoundingBox(ToolParts::Mask parts) const
{
    PartBoxStack stack(parts);
    for (const ToolParts::Part part : {ToolParts::CuttingPart, ToolParts::NonCuttingPart})
        stack.AddPlaced(m_shaft.GetBoundingBox(part), part);
    stack.AddArborAndHolder(*this);
    return stack.GetBox();
}

} // namespace cadcam
