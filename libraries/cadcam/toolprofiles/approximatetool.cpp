/*
 * Chooses the outline by the kind of tool. A wire without a flag is treated as an end mill made
 * from its body.
 */
#include <cadcam/toolprofiles/approximatetool.h>
#include <cadcam/toolprofiles/getwirebody.h>
#include <cadcam/tools/queries/visittool.h>

namespace cadcam
{

std::optional<vxRevolvedToolApproximation> ApproximateTool(const vxTool& tool, const OutlinePrecision& precision)
{
    using Outline = std::optional<vxRevolvedToolApproximation>;
    // An empty result means that the tool has no outline, while the last handler raises for kinds
    // that no other one takes. Callers must handle both.
    return VisitTool(
        tool,
        [&](const vxRevolvedTool& revolved) { return Outline(std::in_place, revolved, precision); },
        [&](const vxWireTool& wire)
        { return wire.GetFlag() ? Outline() : Outline(std::in_place, vxEndMill(GetWireBody(wire)), precision); },
        [](const vxGenericTool&) { return Outline(); },
        [](const vxSawingTool&) { return Outline(); },
        [](const vxGenericExtrudedTool&) { return Outline(); },
        [](const vxTool&) -> Outline
        { throw misc::vxException(0, u"vxToolProfileContourExtractor: not implemented yet"); });
}

} // namespace cadcam
