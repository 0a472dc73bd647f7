#pragma once

#include <cadcam/tools/turning/vxGenericExtrudedTool.h>
#include <cadcam/tools/turning/vxTypedExtrudedTool.h>

namespace cadcam
{

/// The same turning tool as a drawn one. Its outlines lie in the tool's x-z plane, the shank upwards; insert and holder
/// reach from there towards negative y, the holder with a gap that keeps the two apart. Where an outline crosses
/// itself, several that don't enclose the same area.
/// @param tolerance of gaps in the outlines, in the tool's unit
/// @throws misc::vxException "...: Profile tolerance must be greater than zero.", "The contour is invalid, repairing it
/// failed!", and what GetTurningOutlines does
[[nodiscard]] ROVAN_API vxGenericExtrudedTool ConvertToGenericExtrudedTool(const vxTypedExtrudedTool& tool,
                                                                           double tolerance);

} // namespace cadcam
