#pragma once

#include <cadcam/tools/revolved/visitrevolvedtool.h>
#include <cadcam/tools/special/vxChainSawTool.h>
#include <cadcam/tools/special/vxGenericSawingTool.h>
#include <cadcam/tools/special/vxGenericTool.h>
#include <cadcam/tools/special/vxOpticDiamondTool.h>
#include <cadcam/tools/special/vxSpeedShapeTool.h>
#include <cadcam/tools/special/vxWireTool.h>
#include <cadcam/tools/turning/vxContourTurningTool.h>
#include <cadcam/tools/turning/vxDiamondTurningTool.h>
#include <cadcam/tools/turning/vxGenericExtrudedTool.h>
#include <cadcam/tools/turning/vxGrooveTurningTool.h>
#include <cadcam/tools/turning/vxHexagonalTurningTool.h>
#include <cadcam/tools/turning/vxOctagonalTurningTool.h>
#include <cadcam/tools/turning/vxParallelogramTurningTool.h>
#include <cadcam/tools/turning/vxPentagonalTurningTool.h>
#include <cadcam/tools/turning/vxRoundTurningTool.h>
#include <cadcam/tools/turning/vxSquareTurningTool.h>
#include <cadcam/tools/turning/vxTriangleTurningTool.h>

namespace cadcam
{

/// @throws vxcadcamException VisitNotImplemented
[[noreturn]] ROVAN_API void ThrowToolNotHandled();

/// Calls the case for what the tool is. A case may take a whole family.
///
///     return VisitTool(
///         tool,
///         [](const vxWireTool& wire) { return wire.GetDiameter(); },
///         [](const vxRevolvedTool& mill) { return mill.GetDiameter(); },
///         [](const vxTool&) { return 0.0; }); // all other kinds
///
/// @throws vxcadcamException VisitNotImplemented for a kind without a case
template <class... Functions>
decltype(auto) VisitTool(const vxTool& tool, Functions&&... functions)
{
    return visiting::VisitKindAt<ToolKinds, &ThrowToolNotHandled>(
        tool.GetKindIndex(), tool, std::forward<Functions>(functions)...);
}

} // namespace cadcam
