#include <cadcam/errors/raising.h>
#include <cadcam/toolprofiles/approximatetool.h>
#include <cadcam/tools/base/toolkinds.h>

namespace cadcam
{

namespace
{

template <class... Kinds>
bool IsOneOf(const vxTool& tool, visiting::KindList<Kinds...>)
{
    return ((tool.GetKindIndex() == ToolKinds::IndexOf<Kinds>) || ...);
}

} // namespace

std::optional<vxRevolvedToolApproximation> ApproximateTool(const vxTool& tool, const OutlinePrecision& precision)
{
    using WithoutOutline =
        visiting::KindList<vxGenericTool, vxChainSawTool, vxGenericSawingTool, vxGenericExtrudedTool>;

    if (IsOneOf(tool, RevolvedToolKinds()))
        return vxRevolvedToolApproximation(static_cast<const vxRevolvedTool&>(tool), precision);
    if (IsOneOf(tool, WithoutOutline()))
        return std::nullopt;
    if (IsOneOf(tool, visiting::KindList<vxWireTool>()))
        ThrowNotImplemented();
    throw misc::vxException(0, u"vxToolProfileContourExtractor: not implemented yet");
}

} // namespace cadcam
