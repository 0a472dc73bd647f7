/*
 * Builds a tool with a conical tip, resolving its corner and checking its sizes inside RaiseAs, so
 * that failures come out as CantMakeCSink.
 */
#include <cadcam/tools/revolved/vxCSink.h>
#include <cadcam/errors/raiseas.h>
#include <cadcam/tools/revolved/defaultparts.h>
#include <cadcam/tools/revolved/millchecks.h>

namespace cadcam
{

vxCSink::vxCSink() : vxCSink(defaultparts::MakeSmallMill(), {}, 45) {}

vxCSink::vxCSink(const MillBody& body, const MillCorner& corner, double tipAngle) : ToolOf(body), m_tipAngle(tipAngle)
{
    RaiseAs(codes::CantMakeCSink,
            [&]
            {
                m_corner = millchecks::ResolveCorner(corner, 0);
                millchecks::CheckTipAngle(tipAngle);
                millchecks::CheckCornerFitsDiameter(corner.radius, body.diameter);
                // The cone is D / 2 / tan(angle / 2) high, about 1.21 for the default 1 mm and 45
                // degrees, so a small angle can make it longer than the tool.
                millchecks::CheckTipFits({.angle = tipAngle, .diameter = body.diameter}, body.shoulderLength);
                millchecks::CheckDiameter(body.diameter);
            });
}

} // namespace cadcam
