#pragma once

#include <cadcam/tools/revolved/vxTypedRevolvedTool.h>
#include <cadcam/tools/special/vxGenericTool.h>
#include <cadcam/tools/special/vxWireTool.h>
#include <cadcam/tools/turning/vxGenericExtrudedTool.h>
#include <cadcam/tools/turning/vxTypedExtrudedTool.h>

/// The same tool as what the caller expects it to be. A cast never makes another tool.
namespace cadcam
{

/// @throws misc::vxException "...: ...: Illegal casting" for another tool, "Accessing VX_NULL pointer" for none
[[nodiscard]] ROVAN_API misc::vxAutoPointer<vxWireTool> CastToWireTool(const misc::vxAutoPointer<vxTool>& tool);
[[nodiscard]] ROVAN_API misc::vxAutoPointer<vxRevolvedTool> CastToRevolvedTool(const misc::vxAutoPointer<vxTool>& tool);
[[nodiscard]] ROVAN_API misc::vxAutoPointer<vxTypedExtrudedTool>
CastToTypedExtrudedTool(const misc::vxAutoPointer<vxTool>& tool);

/// @throws misc::vxException "...: ...: Illegal casting" for another tool
[[nodiscard]] ROVAN_API const vxTypedRevolvedTool& CastToTypedRevolvedTool(const vxTool& tool);
[[nodiscard]] ROVAN_API const vxGenericExtrudedTool& CastToGenericExtrudedTool(const vxTool& tool);
[[nodiscard]] ROVAN_API const vxGenericTool& CastToGenericTool(const vxTool& tool);

} // namespace cadcam
