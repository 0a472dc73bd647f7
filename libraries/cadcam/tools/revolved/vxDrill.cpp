#include <cadcam/tools/revolved/vxDrill.h>
#include <cadcam/errors/raiseas.h>
#include <cadcam/tools/revolved/defaultparts.h>
#include <cadcam/tools/revolved/millchecks.h>
#include <cadcam/values/tolerances.h>

namespace cadcam
{

vxDrill::vxDrill() : vxDrill(defaultparts::MakeMill({.diameter = 8, .fluteLength = 50, .shoulderLength = 80}), 118) {}

vxDrill::vxDrill(const MillBody& body, double tipAngle) : ToolOf(body), m_tipAngle(tipAngle)
{
    RaiseAs(codes::CantMakeDrill,
            [&]
            {
                if (!(tipAngle > Rounding && tipAngle <= 180))
                    throw vxcadcamException(codes::InvalidDrillTipAngle);
                millchecks::CheckTipFits({.angle = tipAngle, .diameter = body.diameter}, body.shoulderLength);
                millchecks::CheckDiameter(body.diameter);
            });
}

} // namespace cadcam
