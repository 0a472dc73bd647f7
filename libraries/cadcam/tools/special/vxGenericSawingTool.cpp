/*
 * Makes the default saw through the constructor that checks its values, so the 5 mm blade is
 * tested like a caller's, and throws for a box whichever parts are asked for.
 */
#include <cadcam/tools/special/vxGenericSawingTool.h>
#include <cadcam/errors/vxcadcamException.h>

namespace cadcam
{

vxGenericSawingTool::vxGenericSawingTool()
    : vxGenericSawingTool({.holder = vxHolderDefinition(measures::vxUnitsFactory::Metric),
                           .bladeThickness = 5,
                           .units = measures::vxUnitsFactory::Metric})
{
}

vx3dBoundingBox<double> vxGenericSawingTool::GetBoundingBox(ToolParts::Mask /*parts*/) const
{
    throw vxcadcamException(codes::NotImplemented);
}

} // namespace cadcam
