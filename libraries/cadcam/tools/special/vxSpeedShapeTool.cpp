/*
 * Gives the box of a body that is described by dimensions alone, then adds arbor and holder.
 */
#include <cadcam/tools/special/vxSpeedShapeTool.h>
#include <cadcam/tools/base/PartBoxStack.h>

#include <misc/numbers/fasttrigonometry.h>

namespace cadcam
{

vxSpeedShapeTool::vxSpeedShapeTool()
    : vxSpeedShapeTool(vxHolderDefinition(measures::vxUnitsFactory::Metric),
                       vxArborDefinition(measures::vxUnitsFactory::Metric), {}, measures::vxUnitsFactory::Metric)
{
}

vx3dBoundingBox<double> vxSpeedShapeTool::GetBoundingBox(ToolParts::Mask parts) const
{
    const auto& [A, B, C, D, E, F, G, H] = m_dimensions;
    // Half of A, and what a flank leaning by E gains over the height D: 10, 20 and 45 degrees give
    // 5 + 20 = 25.
    const double y = misc::TanDeg(E) * D + A / 2;
    PartBoxStack stack(parts);
    stack.AddPlaced({{-misc::CosDeg(F) * A, -y, 0}, {0, y, D}}, ToolParts::Shaft);
    stack.AddArborAndHolder(*this);
    return stack.GetBox();
}

} // namespace cadcam
