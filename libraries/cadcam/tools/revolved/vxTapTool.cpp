/*
 * Stores what both kinds of taps share and checks it under the error code that the derived kind
 * hands in.
 */
#include <cadcam/tools/revolved/vxTapTool.h>
#include <cadcam/errors/raiseas.h>
#include <cadcam/tools/revolved/millchecks.h>

namespace cadcam
{

vxTapTool::vxTapTool(const MillBody& body, const Values& values, std::uint32_t errorCode)
    : vxTypedRevolvedTool(body), m_tipAngle(values.tipAngle), m_tapValue(values.tapValue)
{
    // The base constructor has judged the body before this, so a bad flute length raises
    // CantMakeTypedRevolvedTool instead of errorCode.
    RaiseAs(errorCode,
            [&]
            {
                m_corner = millchecks::ResolveCorner(values.corner, 0);
                millchecks::CheckTipAngle(m_tipAngle);
                millchecks::CheckTipFits({.angle = m_tipAngle, .diameter = body.diameter}, body.shoulderLength);
                millchecks::CheckDiameter(body.diameter);
            });
}

} // namespace cadcam
