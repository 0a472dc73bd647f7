#include <cadcam/tools/revolved/vxSpherMill.h>
#include <cadcam/errors/raiseas.h>
#include <cadcam/tools/revolved/defaultparts.h>
#include <cadcam/tools/revolved/millchecks.h>

namespace cadcam
{

vxSpherMill::vxSpherMill()
    : vxSpherMill(defaultparts::MakeMill({.diameter = 10, .fluteLength = 25, .shoulderLength = 40}))
{
}

vxSpherMill::vxSpherMill(const MillBody& body) : ToolOf(body)
{
    RaiseAs(codes::CantMakeTypedRevolvedTool, [&] { millchecks::CheckDiameter(body.diameter); });
}

} // namespace cadcam
