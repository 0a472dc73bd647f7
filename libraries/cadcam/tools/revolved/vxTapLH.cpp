/*
 * Forwards a tap's dimensions to the shared tap base, along with the error code that marks a
 * left-hand one.
 */
#include <cadcam/tools/revolved/vxTapLH.h>
#include <cadcam/errors/codes.h>
#include <cadcam/tools/revolved/defaultparts.h>

namespace cadcam
{

vxTapLH::vxTapLH() : vxTapLH(defaultparts::MakeSmallMill(), {.corner = {}, .tipAngle = 45, .tapValue = 0}) {}

vxTapLH::vxTapLH(const MillBody& body, const Values& values) : ToolOf(body, values, codes::CantMakeTapLH) {}

} // namespace cadcam
