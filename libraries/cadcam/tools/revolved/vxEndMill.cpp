#include <cadcam/tools/revolved/vxEndMill.h>
#include <cadcam/errors/raiseas.h>
#include <cadcam/tools/revolved/defaultparts.h>
#include <cadcam/tools/revolved/millchecks.h>

namespace cadcam
{

vxEndMill::vxEndMill() : vxEndMill(defaultparts::MakeMill({.diameter = 10, .fluteLength = 20, .shoulderLength = 40})) {}

vxEndMill::vxEndMill(const MillBody& body) : ToolOf(body)
{
    RaiseAs(codes::CantMakeTypedRevolvedTool, [&] { millchecks::CheckDiameter(body.diameter); });
}

} // namespace cadcam
