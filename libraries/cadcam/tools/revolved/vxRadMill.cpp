#include <cadcam/tools/revolved/vxRadMill.h>
#include <cadcam/errors/raiseas.h>
#include <cadcam/tools/revolved/defaultparts.h>
#include <cadcam/tools/revolved/millchecks.h>

namespace cadcam
{

vxRadMill::vxRadMill() : vxRadMill(defaultparts::MakeSmallMill(), 0) {}

vxRadMill::vxRadMill(const MillBody& body, double cornerRadius) : ToolOf(body), m_cornerRadius(cornerRadius)
{
    RaiseAs(codes::CantMakeTypedRevolvedTool,
            [&]
            {
                millchecks::CheckDiameter(body.diameter);
                millchecks::CheckFinite(cornerRadius);
            });
}

} // namespace cadcam
