#include <cadcam/tools/revolved/vxReamer.h>
#include <cadcam/errors/raiseas.h>
#include <cadcam/tools/revolved/defaultparts.h>
#include <cadcam/tools/revolved/millchecks.h>

namespace cadcam
{

namespace
{

MillBody MakeDefaultBody()
{
    MillBody body = defaultparts::MakeSmallMill();
    body.diameter = 0.2;
    body.shoulderLength = 1.6;
    body.arbor = vxArborDefinition(1, 0.4, body.units);
    return body;
}

} // namespace

vxReamer::vxReamer() : vxReamer(MakeDefaultBody(), 0) {}

vxReamer::vxReamer(const MillBody& body, double tipChamferRatio) : ToolOf(body), m_tipChamferRatio(tipChamferRatio)
{
    RaiseAs(codes::CantMakeTypedRevolvedTool,
            [&]
            {
                millchecks::CheckDiameter(body.diameter);
                millchecks::CheckFinite(tipChamferRatio);
            });
}

} // namespace cadcam
