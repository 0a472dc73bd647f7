/*
 * Checks the shape of a diamond when the tool is made, the default one included, and gives its box
 * as a plain block. The angles and the radius of the edge play no part in the box.
 */
#include <cadcam/tools/base/PartBoxStack.h>
#include <cadcam/tools/special/checkopticdiamond.h>

namespace cadcam
{

vxOpticDiamondTool::vxOpticDiamondTool()
    : vxOpticDiamondTool(vxHolderDefinition(measures::vxUnitsFactory::Metric),
                         vxArborDefinition(measures::vxUnitsFactory::Metric), {}, measures::vxUnitsFactory::Metric)
{
}

vxOpticDiamondTool::vxOpticDiamondTool(const vxHolderDefinition& holder, const vxArborDefinition& arbor,
                                       const Shape& shape, Units units)
    : ToolOf(holder, arbor, units), m_shape(shape)
{
    CheckOpticDiamond(shape);
}

vx3dBoundingBox<double> vxOpticDiamondTool::GetBoundingBox(ToolParts::Mask parts) const
{
    PartBoxStack stack(parts);
    // A width of 2, a thickness of 1 and a length of 4 reach from -1 to 1, 0 to 1 and 0 to 4.
    stack.AddPlaced({{-m_shape.width / 2, 0, 0}, {m_shape.width / 2, m_shape.thickness, m_shape.length}},
                    ToolParts::Shaft);
    stack.AddArborAndHolder(*this);
    return stack.GetBox();
}

} // namespace cadcam
