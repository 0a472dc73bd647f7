#include <cadcam/tools/revolved/vxSlotMill.h>
#include <cadcam/errors/raiseas.h>
#include <cadcam/tools/revolved/defaultparts.h>
#include <cadcam/tools/revolved/millchecks.h>
#include <cadcam/values/tolerances.h>

#include <algorithm>

namespace cadcam
{

vxSlotMill::vxSlotMill()
    : vxSlotMill(defaultparts::MakeMill(
                     {.diameter = 50, .fluteLength = 4, .shoulderLength = 4, .arbor = {{5, 0}, {5, 40}, {6, 50}}}),
                 {})
{
}

vxSlotMill::vxSlotMill(const MillBody& body, const MillCorner& corner) : ToolOf(body)
{
    RaiseAs(codes::CantMakeSlotMill,
            [&]
            {
                millchecks::CheckCornerRadius(corner.radius);
                m_corner = millchecks::ResolveCorner(corner, body.fluteLength / 2);
                if (2 * corner.radius - DimensionSlack > body.fluteLength)
                    throw vxcadcamException(codes::CornerExceedsFlutes);
                millchecks::CheckDiameter(body.diameter);
                if (std::max(m_corner.radius, corner.radius) - Rounding > body.diameter / 2)
                    throw vxcadcamException(codes::CornerExceedsSlotMill);
            });
}

} // namespace cadcam
