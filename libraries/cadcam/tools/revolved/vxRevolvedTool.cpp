#include <cadcam/tools/revolved/vxRevolvedTool.h>
#include <cadcam/errors/raiseas.h>
#include <cadcam/tools/base/validatepartprofile.h>

namespace cadcam
{

vxRevolvedTool::vxRevolvedTool(const vxHolderDefinition& holder, const vxArborDefinition& arbor, Units units)
    : ToolWithHolder(holder, arbor, units)
{
    RaiseAs(codes::CantMakeRevolvedTool,
            [&]
            {
                ValidatePartProfile(holder);
                ValidatePartProfile(arbor);
            });
}

} // namespace cadcam
