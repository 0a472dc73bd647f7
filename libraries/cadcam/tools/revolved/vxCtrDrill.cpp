#include <cadcam/tools/revolved/vxCtrDrill.h>
#include <cadcam/errors/raiseas.h>
#include <cadcam/tools/revolved/defaultparts.h>
#include <cadcam/tools/revolved/millchecks.h>
#include <cadcam/values/tolerances.h>

namespace cadcam
{

vxCtrDrill::vxCtrDrill() : vxCtrDrill(defaultparts::MakeSmallMill(), {.tip = 45, .shoulder = 1}) {}

vxCtrDrill::vxCtrDrill(const MillBody& body, const Angles& angles)
    : vxCtrDrill(body, angles, {.diameter = body.diameter * 2 / 3, .length = body.diameter / 2})
{
}

vxCtrDrill::vxCtrDrill(const MillBody& body, const Angles& angles, const Pilot& pilot)
    : ToolOf(body),
      m_tipAngle(angles.tip),
      m_shoulderAngle(angles.shoulder),
      m_pilotDiameter(pilot.diameter),
      m_pilotLength(pilot.length)
{
    RaiseAs(codes::CantMakeCtrDrill,
            [&]
            {
                millchecks::CheckTipAngle(angles.tip);
                millchecks::CheckTipFits({.angle = angles.tip, .diameter = body.diameter}, body.shoulderLength);
                if (!(angles.shoulder >= 1 && angles.shoulder <= 180))
                    throw vxcadcamException(codes::InvalidShoulderAngle);
                millchecks::CheckDiameter(body.diameter);
                if (!(pilot.diameter >= -Rounding && pilot.diameter <= body.diameter + Rounding))
                    throw vxcadcamException(codes::InvalidPilotDiameter);
                millchecks::CheckFinite(pilot.length);
            });
}

} // namespace cadcam
