#include <cadcam/tools/revolved/vxSpotDrill.h>
#include <cadcam/errors/raiseas.h>
#include <cadcam/tools/revolved/defaultparts.h>
#include <cadcam/tools/revolved/millchecks.h>

namespace cadcam
{

vxSpotDrill::vxSpotDrill() : vxSpotDrill(defaultparts::MakeSmallMill(), 45) {}

vxSpotDrill::vxSpotDrill(const MillBody& body, double tipAngle) : ToolOf(body), m_tipAngle(tipAngle)
{
    RaiseAs(codes::CantMakeSpotDrill,
            [&]
            {
                millchecks::CheckTipAngle(tipAngle);
                millchecks::CheckTipFits({.angle = tipAngle, .diameter = body.diameter}, body.shoulderLength);
                millchecks::CheckDiameter(body.diameter);
            });
}

} // namespace cadcam
