/*
 * Answers for a wire along z that stands on the origin, and throws when asked for a holder or an
 * arbor.
 */
#include <cadcam/tools/special/vxWireTool.h>

#include <misc/core/vxException.h>

namespace cadcam
{

const vxHolderDefinition& vxWireTool::GetHolder() const
{
    throw misc::vxException(0, u"WireTool has no holder!");
}

const vxArborDefinition& vxWireTool::GetArbor() const
{
    throw misc::vxException(0, u"WireTool has no arbor!");
}

vx3dBoundingBox<double> vxWireTool::GetBoundingBox(ToolParts::Mask parts) const
{
    // Without the cutting part in the mask, the box stays a default one.
    if ((parts & ToolParts::CuttingPart) == 0)
        return {};
    const double radius = m_diameter / 2;
    return {{-radius, -radius, 0}, {radius, radius, m_length}};
}

} // namespace cadcam
