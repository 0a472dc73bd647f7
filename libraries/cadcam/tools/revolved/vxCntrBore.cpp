/*
 * Builds a tool whose shape comes from its body alone; the constructor adds just the check of the
 * diameter.
 */
#include <cadcam/tools/revolved/vxCntrBore.h>
#include <cadcam/errors/raiseas.h>
#include <cadcam/tools/revolved/defaultparts.h>
#include <cadcam/tools/revolved/millchecks.h>

namespace cadcam
{

vxCntrBore::vxCntrBore() : vxCntrBore(defaultparts::MakeSmallMill()) {}

vxCntrBore::vxCntrBore(const MillBody& body) : ToolOf(body)
{
    RaiseAs(codes::CantMakeTypedRevolvedTool, [&] { millchecks::CheckDiameter(body.diameter); });
}

} // namespace cadcam
