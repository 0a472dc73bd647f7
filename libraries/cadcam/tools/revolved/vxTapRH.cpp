/*
 * Passes body and values on to the base that both taps share, adding the error code for right-hand
 * ones.
 */
#include <cadcam/tools/revolved/vxTapRH.h>
#include <cadcam/errors/codes.h>
#include <cadcam/tools/revolved/defaultparts.h>

namespace cadcam
{

vxTapRH::vxTapRH() : vxTapRH(defaultparts::MakeSmallMill(), {.corner = {}, .tipAngle = 45, .tapValue = 0}) {}

vxTapRH::vxTapRH(const MillBody& body, const Values& values) : ToolOf(body, values, codes::CantMakeTapRH) {}

} // namespace cadcam
